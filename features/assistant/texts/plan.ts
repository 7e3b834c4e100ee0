// What an answer is asked to look like, what it is asked to mend, and what it says when it could not.

import type { Texts } from '#contract/texts/languages.ts';

export const PLAN_TEXTS = {
  'kivoPlan.compare.intro': {
    fr: 'FORME DE LA RÉPONSE — une comparaison de deux notes. Garde ces titres, dans cet ordre :',
    en: 'SHAPE OF THE ANSWER — a comparison of two notes. Keep these headings, in this order:',
    es: 'FORMA DE LA RESPUESTA — una comparación de dos notas. Conserva estos títulos, en este orden:',
  },
  'kivoPlan.compare.essentials': {
    fr: "L'essentiel de cette note, en 2 ou 3 puces.",
    en: 'What matters in this note, in 2 or 3 bullets.',
    es: 'Lo esencial de esta nota, en 2 o 3 viñetas.',
  },
  'kivoPlan.compare.common': {
    fr: 'Ce qui les rapproche',
    en: 'What they share',
    es: 'Lo que las acerca',
  },
  'kivoPlan.compare.differ': {
    fr: 'Ce qui les oppose',
    en: 'Where they differ',
    es: 'Lo que las opone',
  },
  'kivoPlan.compare.tension': { fr: 'Tension', en: 'Tension', es: 'Tensión' },
  'kivoPlan.compare.tensionHint': {
    fr: "La contradiction ou le compromis entre les deux, en une ou deux phrases ; s'il n'y en a pas, dis-le et dis pourquoi.",
    en: 'The contradiction or compromise between the two, in one or two sentences; if there is none, say so and say why.',
    es: 'La contradicción o el compromiso entre las dos, en una o dos frases; si no hay, dilo y di por qué.',
  },
  'kivoPlan.compare.use': {
    fr: 'Ce que tu peux en faire',
    en: 'What you can do with it',
    es: 'Lo que puedes hacer con ello',
  },
  'kivoPlan.compare.useHint': { fr: 'Une phrase.', en: 'One sentence.', es: 'Una frase.' },
  'kivoPlan.compare.ground': {
    fr: "Fonde chaque point sur ce que la note dit vraiment ; ne mets entre guillemets que des mots qui s'y trouvent tels quels.",
    en: 'Base every point on what the note really says; put in quotation marks only words that stand in it as they are.',
    es: 'Basa cada punto en lo que la nota dice de verdad; entrecomilla solo palabras que figuren en ella tal cual.',
  },
  'kivoPlan.judgment.onTopic': {
    fr: "Les notes ont été trouvées par mots-clés et ne traitent peut-être pas le sujet : réponds d'abord à la question, et ne cite une note que si elle le traite vraiment.",
    en: 'The notes were found by keywords and may not treat the subject: answer the question first, and cite a note only when it really treats it.',
    es: 'Las notas se encontraron por palabras clave y quizá no traten el tema: responde primero a la pregunta, y cita una nota solo si de verdad lo trata.',
  },
  'kivoPlan.strong.careful': {
    fr: 'Appuie chaque affirmation sur les EXTRAITS DU VAULT ; une citation entre guillemets est copiée mot pour mot.',
    en: 'Rest every claim on the EXTRAITS DU VAULT; a quotation in quotation marks is copied word for word.',
    es: 'Apoya cada afirmación en los EXTRAITS DU VAULT; una cita entre comillas se copia palabra por palabra.',
  },
  'kivoPlan.strong.cover': {
    fr: 'Traite chacun de ces points : {{items}}.',
    en: 'Treat each of these points: {{items}}.',
    es: 'Trata cada uno de estos puntos: {{items}}.',
  },
  'kivoPlan.honest.missing': {
    fr: "_Je n'ai rien trouvé dans tes notes sur : {{items}}._",
    en: '_I found nothing in your notes on: {{items}}._',
    es: '_No encontré nada en tus notas sobre: {{items}}._',
  },
  'kivoPlan.honest.citations': {
    fr: "_Je n'ai pas pu vérifier tout cela dans tes notes : relis avec prudence les passages marqués ⚠._",
    en: '_I could not check all of this in your notes: read the passages marked ⚠ with care._',
    es: '_No pude comprobar todo esto en tus notas: relee con prudencia los pasajes marcados con ⚠._',
  },
  'kivoPlan.honest.generic': {
    fr: "_Je n'ai pas pu tout vérifier dans tes notes : prends cette réponse avec prudence._",
    en: '_I could not check everything in your notes: take this answer with care._',
    es: '_No pude comprobarlo todo en tus notas: toma esta respuesta con prudencia._',
  },
} as const satisfies Texts;

export const CONTRACT_TEXTS = {
  'kivoChat.contract.choices': {
    fr: 'Choix possibles',
    en: 'Possible choices',
    es: 'Opciones posibles',
  },
  'kivoContract.clarify.note': {
    fr: 'Tu parles de laquelle ?',
    en: 'Which one do you mean?',
    es: '¿De cuál hablas?',
  },
  'kivoContract.clarify.perimeter': {
    fr: 'Sur quel périmètre ?',
    en: 'On which part of your notes?',
    es: '¿Sobre qué parte de tus notas?',
  },
  'kivoContract.clarify.everything': {
    fr: 'Toutes mes notes',
    en: 'All my notes',
    es: 'Todas mis notas',
  },
  'kivoContract.clarify.everythingMessage': {
    fr: 'toutes mes notes',
    en: 'all my notes',
    es: 'todas mis notas',
  },
  'kivoContract.template.intro': {
    fr: 'FORME DE LA RÉPONSE — une section ## par point demandé, dans cet ordre :',
    en: 'SHAPE OF THE ANSWER — one ## section for each point asked for, in this order:',
    es: 'FORMA DE LA RESPUESTA — una sección ## por punto pedido, en este orden:',
  },
  'kivoContract.template.ground': {
    fr: "Traite chaque point à partir des notes. Si les notes ne disent rien d'un point, dis-le dans sa section en une phrase.",
    en: 'Treat each point from the notes. If the notes say nothing of a point, say so in its section in one sentence.',
    es: 'Trata cada punto a partir de las notas. Si las notas no dicen nada de un punto, dilo en su sección en una frase.',
  },
  'kivoContract.complete.answerHead': {
    fr: "TA RÉPONSE, déjà affichée à l'utilisateur :",
    en: 'YOUR ANSWER, which the user sees already:',
    es: 'TU RESPUESTA, que el usuario ya ve:',
  },
  'kivoContract.complete.rewrite': {
    fr: "Elle n'est pas dans la langue demandée : réécris-la en entier en français, même contenu, même structure, mêmes liens [[…]].",
    en: 'It is not in the language asked for: rewrite it whole in English, same content, same structure, same [[…]] links.',
    es: 'No está en el idioma pedido: reescríbela entera en español, mismo contenido, misma estructura, mismos enlaces [[…]].',
  },
  'kivoContract.complete.fixAlso': {
    fr: 'Corrige aussi ces phrases :',
    en: 'Correct these sentences too:',
    es: 'Corrige también estas frases:',
  },
  'kivoContract.complete.fixHead': {
    fr: 'Ces phrases reposent mal sur les notes : réécris CHACUNE sur sa ligne, au format « n. phrase corrigée », à partir des EXTRAITS DU VAULT, même sens et même ton, un lien [[…]] seulement vers une note qui s’y trouve.',
    en: 'These sentences rest poorly on the notes: rewrite EACH on its own line, as “n. corrected sentence”, from the EXTRAITS DU VAULT, same meaning and tone, a [[…]] link only to a note that is there.',
    es: 'Estas frases se apoyan mal en las notas: reescribe CADA UNA en su línea, con el formato «n. frase corregida», a partir de los EXTRAITS DU VAULT, mismo sentido y tono, un enlace [[…]] solo a una nota que figure ahí.',
  },
  'kivoContract.complete.fixQuote': {
    fr: '« {{quote}} » ne figure pas dans [[{{title}}]] : copie le passage mot pour mot, ou reformule sans guillemets.',
    en: '“{{quote}}” does not stand in [[{{title}}]]: copy the passage word for word, or rephrase without quotation marks.',
    es: '«{{quote}}» no figura en [[{{title}}]]: copia el pasaje palabra por palabra, o reformula sin comillas.',
  },
  'kivoContract.complete.fixOutside': {
    fr: '[[{{title}}]] n’est pas dans les EXTRAITS DU VAULT : appuie la phrase sur une note qui y est, ou retire le lien.',
    en: '[[{{title}}]] is not in the EXTRAITS DU VAULT: rest the sentence on a note that is, or remove the link.',
    es: '[[{{title}}]] no está en los EXTRAITS DU VAULT: apoya la frase en una nota que esté, o quita el enlace.',
  },
  'kivoContract.complete.fixThen': {
    fr: 'Puis, à la suite de ces lignes :',
    en: 'Then, after these lines:',
    es: 'Después, a continuación de estas líneas:',
  },
  'kivoContract.complete.premise': {
    fr: 'La demande tient pour acquis « {{claim}} »{{found}} : si les EXTRAITS DU VAULT le contredisent ou ne le disent pas, écris d’abord une ou deux phrases sans titre qui le disent, avec ce que disent les notes ; sinon, n’en dis rien.',
    en: 'The request takes “{{claim}}” for granted{{found}}: if the EXTRAITS DU VAULT contradict it or do not say it, first write one or two sentences without a heading that say so, with what the notes say; otherwise write nothing about it.',
    es: 'La petición da por sentado «{{claim}}»{{found}}: si los EXTRAITS DU VAULT lo contradicen o no lo dicen, escribe primero una o dos frases sin título que lo digan, con lo que dicen las notas; si no, no digas nada de ello.',
  },
  'kivoContract.complete.premiseFound': {
    fr: ' ; les notes disent : {{found}}',
    en: '; the notes say: {{found}}',
    es: '; las notas dicen: {{found}}',
  },
  'kivoContract.complete.missing': {
    fr: 'Écris SEULEMENT une section ## pour chacun de ces points : {{items}}, avec ce titre et dans cet ordre, à partir des EXTRAITS DU VAULT, sans rien répéter.',
    en: 'Write ONLY one ## section for each of these points: {{items}}, with that title and in that order, from the EXTRAITS DU VAULT, repeating nothing.',
    es: 'Escribe SOLO una sección ## para cada uno de estos puntos: {{items}}, con ese título y en ese orden, a partir de los EXTRAITS DU VAULT, sin repetir nada.',
  },
  'kivoContract.complete.thin': {
    fr: 'Réécris SEULEMENT chacune de ces sections : {{items}}, même titre ##, développée jusqu’à au moins {{words}} mots.',
    en: 'Rewrite ONLY each of these sections: {{items}}, same ## title, developed to at least {{words}} words.',
    es: 'Reescribe SOLO cada una de estas secciones: {{items}}, mismo título ##, desarrollada hasta al menos {{words}} palabras.',
  },
  'kivoContract.complete.only': {
    fr: "N'écris rien d'autre : ni introduction, ni conclusion, ni remarque sur ce qui manquait.",
    en: 'Write nothing else: no introduction, no conclusion, no remark on what was missing.',
    es: 'No escribas nada más: ni introducción, ni conclusión, ni comentario sobre lo que faltaba.',
  },
} as const satisfies Texts;
