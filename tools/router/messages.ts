// Messages as people write them to Kivo, sorted by what they ask for. "{}" stands for a subject.
// To teach the router something, add messages here and run `node tools/router/train.ts`.

import type { Language } from '#contract/texts/languages.ts';

/** What a message asks for. `edit` changes notes; `page` and `code` are made from nothing. */
export type Wish = 'chat' | 'vault' | 'edit' | 'page' | 'code';

export const MESSAGES: Readonly<Record<Language, Readonly<Record<Wish, string>>>> = {
  fr: {
    chat: `
      Salut, comment ça va aujourd'hui ?
      Merci beaucoup, c'est très clair
      merci Kivo !
      Bonne nuit, à demain
      C'est quoi {} ?
      Qu'est-ce que {} exactement ?
      Explique-moi {} simplement
      Explique {} comme si j'avais dix ans
      Comment fonctionne {} ?
      Pourquoi {} est si important dans l'histoire ?
      Qui a inventé {} ?
      Quelle est l'origine de {} ?
      Quelle est la différence entre {} et {} ?
      Quels sont les avantages et les inconvénients de {} ?
      Quels livres conseilles-tu sur {} ?
      Donne-moi trois idées de titre pour un exposé sur {}
      Donne des exemples de {} dans la vie courante
      Raconte-moi une blague sur {}
      Raconte une anecdote historique
      Quelle est la capitale du Pérou ?
      Combien font 12 % de 340 ?
      Combien de kilomètres entre Paris et Rome ?
      Quelle heure est-il à Tokyo ?
      Quel temps fait-il en Islande en hiver ?
      Traduis « bonne chance » en anglais
      Comment dit-on {} en espagnol ?
      Faut-il dormir huit heures par nuit ?
      Est-ce que {} est bon pour la santé ?
      Est-il possible d'apprendre {} en un mois ?
      Que penses-tu de {} ?
      Tu préfères {} ou {} ?
      Peux-tu m'aider à comprendre {} ?
      Comment apprendre {} rapidement ?
      Comment rester concentré quand on travaille chez soi ?
      Conseille-moi une méthode pour apprendre {}
      Je m'ennuie, parle-moi de {}
      Je ne comprends rien à {}
      Quand a eu lieu la révolution russe ?
      En quelle année est sorti ce film ?
      Combien de calories dans une pomme ?
      Quelle est la formule de l'aire d'un cercle ?
      Résous l'équation 3x + 4 = 19
      Les chats voient-ils dans le noir ?
      On dit « malgré que » ou « bien que » ?
      Que signifie ce proverbe ?
      J'ai mal à la tête, que faire ?
      Je n'arrive pas à dormir, que faire ?
      Donne-moi la recette de la ratatouille
      Traduis « il pleut » en allemand
      Traduis cette phrase en italien : où est la gare
      Quel film regarder ce soir ?
      Combien de temps cuire du riz ?
      Raconte-moi une histoire pour enfants
      Quel cadeau offrir à un enfant de six ans ?
      Es-tu une intelligence artificielle ?
      Plus court s'il te plaît
      Tu peux reformuler ta réponse ?
      Continue`,
    vault: `
      palais de Pékin
      jardins de Shanghai
      mosquées d'Istanbul
      nuit en train
      nuit en gîte
      dîner en terrasse
      {} à la maison
      matériel pour {}
      conseils pour mieux cuisiner
      conseils pour courir plus longtemps
      nuit à l'hôtel
      week-end en camping
      séjour à Séville
      châteaux de la Loire
      marchés de Provence
      bulletins d'adhésion
      lettres de motivation
      notices de montage
      listes de courses
      tailles de chaussures
      problèmes de {}
      traitement contre {}
      informations sur {}
      dates pour {}
      {} en juin
      {} avec les enfants
      {} l'an dernier
      factures impayées
      modèles de lettre
      formulaire d'inscription
      questionnaires de satisfaction
      adresses de restaurants
      piqûres de guêpe
      traitement des rosiers
      parasites du potager
      plages de Sardaigne
      églises de Rome
      repas au monastère
      soirée au refuge
      demander un congé à mon chef
      négocier mon salaire
      recettes de soupe
      brioches et croissants
      boutures de géranium
      location de voiture
      {}
      {} et {}
      le prix de {}
      détails pour {}
      liste pour {}
      rendez-vous pour {}
      devis pour {}
      adresse du garagiste
      numéro de série du lave-vaisselle
      pneus d'hiver de la voiture
      vaccins du chat
      garantie du réfrigérateur
      quel garage pour la révision ?
      combien a coûté la réparation du toit ?
      combien paie-t-on pour l'électricité ?
      quand faut-il rappeler le notaire ?
      quand planter les fraises ?
      quand revient la nounou ?
      qui garde le chien pendant les vacances ?
      à quelle heure commence le cours de danse ?
      quelle peinture pour la chambre ?
      quelles couleurs pour le salon ?
      que faire contre les pucerons ?
      que faire pour le mal de gorge ?
      comment soigner les rosiers
      comment régler la tondeuse
      exercices pour l'épaule
      conseils du dentiste
      astuces pour mieux courir
      recette de la tarte de tante Lucie
      tarte aux pommes et cannelle
      menu de la semaine
      hôtel à Lisbonne
      randonnée dans les Vosges
      musée de Florence
      roman sur la guerre
      livre de Simenon
      idées de cadeaux pour Paul
      préparer mon entretien avec la banque
      réunion avec les parents d'élèves
      problème de livraison du canapé
      client mécontent de mars
      changer de fournisseur d'internet
      prime de fin d'année
      Que disent mes notes sur {} ?
      Qu'est-ce que j'ai écrit sur {} ?
      Qu'avais-je noté à propos de {} ?
      Retrouve ce que j'avais écrit sur {}
      Retrouve la note où je parle de {}
      Cherche {} dans mes notes
      Cherche dans mon coffre tout ce qui touche à {}
      Où ai-je parlé de {} ?
      Où est-ce que j'en suis sur {} ?
      Où en est le projet {} ?
      Où en est le chantier de la cuisine ?
      Qu'est-ce que j'avais décidé pour {} ?
      Pourquoi avais-je choisi {} ?
      Quelle était ma conclusion sur {} ?
      Quelles sont mes idées sur {} ?
      Quelles questions ai-je laissées ouvertes sur {} ?
      Quelles notes parlent de {} ?
      Combien de notes ai-je sur {} ?
      Ai-je déjà une note sur {} ?
      Est-ce que j'ai déjà réfléchi à {} ?
      Est-ce que je me contredis sur {} ?
      Y a-t-il des contradictions dans mes idées sur {} ?
      Rappelle-moi ce que Marie a dit sur {}
      Rappelle-moi les points de la réunion de lundi
      Qu'est-ce qui avait été dit à la réunion sur {} ?
      Quel budget avions-nous prévu pour {} ?
      Quel était le plan pour {} ?
      Quelles étaient les prochaines étapes pour {} ?
      Quand est prévue la livraison du projet {} ?
      Quand ai-je vu le médecin pour la dernière fois ?
      Qui s'occupe de {} dans l'équipe ?
      Qu'ai-je lu sur {} cette année ?
      Qu'est-ce que j'ai appris de ce livre sur {} ?
      Quels livres ai-je lus sur {} ?
      Fais le point sur mes lectures à propos de {}
      Fais la synthèse de mes notes sur {}
      Résume mes notes de la semaine
      Résume ce que je sais de {}
      Résume-moi le dossier {}
      Compare mes deux notes sur {}
      Quel lien entre ma note sur {} et celle sur {} ?
      Montre-moi mes dernières notes
      Sur quoi ai-je travaillé hier ?
      De quoi parlait mon journal en mars ?
      Quels étaient mes objectifs de l'année ?
      Tu te souviens de ce que j'avais dit sur {} ?
      Quel est le code du portail ?
      Où ai-je rangé mon passeport ?
      Qu'avait recommandé le médecin ?
      Qui était là jeudi ?
      Qu'avions-nous convenu avec le propriétaire ?
      Mon avis sur {} a-t-il changé ?
      Quelles tâches me restent pour {} ?
      D'après mes notes, {} en vaut-il la peine ?
      Selon mon journal, comment ai-je dormi cette semaine ?`,
    edit: `
      Crée une note sur {}
      Crée une fiche sur {}
      Écris une note qui résume {}
      Rédige une note de synthèse sur {}
      Ajoute une note sur {} dans mon dossier Projets
      Ajoute un paragraphe sur {} à cette note
      Ajoute {} à ma liste de courses
      Ajoute une section « {} » à la fin
      Ajoute un lien vers la note sur {}
      Note-moi l'idée suivante : {}
      Note que la réunion est reportée à jeudi
      Enregistre cette réponse dans mes notes
      Sauvegarde ça dans une nouvelle note
      Garde une trace de notre échange sur {}
      Fais-moi une fiche de révision sur {}
      Fais-moi des flashcards sur {}
      Génère un quiz sur {}
      Je voudrais un quiz sur {}
      Prépare un compte rendu de la réunion sur {}
      Relie cette note à celles qui parlent de {}
      Relie mes notes sur {} entre elles
      Corrige l'orthographe de cette note
      Corrige les fautes dans le texte
      Reformule le deuxième paragraphe
      Raccourcis l'introduction de la note
      Remplace {} par {} dans la note
      Supprime la dernière phrase de ma note
      Traduis cette note en anglais
      Mets à jour la note sur {}
      Mets le titre au pluriel
      Renomme cette note en « {} »
      Range cette note dans le dossier {}
      Transforme cette liste en tableau
      Complète ma note sur {} avec un exemple
      Découpe cette note en plusieurs fiches
      Ajoute des étiquettes à mes notes sur {}
      Écris la suite de ce texte
      Coche la tâche « appeler {} »`,
    page: `
      Crée une page web sur {}
      Crée un site pour présenter {}
      Fais-moi un tableau de bord sur {}
      Fais une page visuelle qui explique {}
      Génère une landing page pour {}
      Je veux un guide illustré sur {}
      Je voudrais un dashboard de mes lectures sur {}
      Construis une page interactive sur {}
      Conçois un site vitrine pour {}
      Prépare une belle page HTML sur {}
      Change la couleur du fond de la page
      Ajoute une section contact à la page web`,
    code: `
      Écris un script Python qui trie {}
      Écris une fonction JavaScript qui calcule {}
      Code-moi un programme pour gérer {}
      Génère un script bash pour renommer des fichiers
      Fais-moi une fonction qui vérifie une adresse e-mail
      Crée un script qui télécharge {}
      Écris du code SQL pour compter {}
      Programme un petit jeu en JavaScript
      Donne-moi le code d'un minuteur en Python
      Automatise l'export de {} avec un script`,
  },
  en: {
    chat: `
      Hi, how are you today?
      Thanks a lot, that is very clear
      thank you Kivo!
      Good night, see you tomorrow
      What is {}?
      What exactly does {} mean?
      Explain {} in simple words
      Explain {} like I'm five
      How does {} work?
      Why does {} matter in history?
      Who invented {}?
      Where does {} come from?
      What is the difference between {} and {}?
      What are the pros and cons of {}?
      Which books would you recommend on {}?
      Give me three title ideas for a talk on {}
      Give some everyday examples of {}
      Tell me a joke about {}
      Tell me a fun historical fact
      What is the capital of Peru?
      What is 12% of 340?
      How far is Rome from Paris?
      What time is it in Tokyo?
      What is the weather like in Iceland in winter?
      Translate "good luck" into French
      How do you say {} in Spanish?
      Should people sleep eight hours a night?
      Is {} good for your health?
      Is it possible to learn {} in a month?
      What do you think of {}?
      Do you prefer {} or {}?
      Can you help me understand {}?
      How can someone learn {} quickly?
      How to stay focused when working from home?
      Suggest a method to learn {}
      I'm bored, talk to me about {}
      I don't get {} at all
      When did the Russian revolution happen?
      What year did that movie come out?
      How many calories are in an apple?
      What is the formula for the area of a circle?
      Solve 3x + 4 = 19
      Can cats see in the dark?
      Is it "fewer" or "less"?
      What does this proverb mean?
      My head hurts, what should I do?
      I can't sleep, what can I do?
      Give me a recipe for ratatouille
      Translate "it is raining" into German
      Translate this sentence into Italian: where is the station
      Which film should I watch tonight?
      How long does rice take to cook?
      Tell me a bedtime story
      What present suits a six-year-old?
      Are you an artificial intelligence?
      Shorter please
      Can you rephrase your answer?
      Go on`,
    vault: `
      palaces of Beijing
      gardens of Shanghai
      night on the train
      {} at home
      equipment for {}
      broken heating
      wrong invoices
      stolen bikes
      expensive repairs
      walking the dog in winter
      swimming in Cornwall in August
      crossing the Pyrenees
      table where the children draw
      shelf where we keep the maps
      shop that repairs shoes
      problems with {}
      treatment for {}
      dates for {}
      {} in June
      {} with the children
      {} last year
      unpaid invoices
      lost passwords
      damaged parcels
      cancelled meetings
      registration forms
      wasp stings
      beaches of Sardinia
      churches of Rome
      driving through Norway in July
      hiking the coast in autumn
      learning from mistakes
      managing people with kindness
      planting season
      mosquito bites
      soup recipes
      car rental
      evening at the mountain hut
      {}
      {} and {}
      the price of {}
      details for {}
      list for {}
      appointment for {}
      quotes for {}
      address of the garage
      serial number of the dishwasher
      winter tyres
      the cat's vaccinations
      fridge warranty
      which garage does the car service?
      how much did the roof repair cost?
      how much do we pay for electricity?
      how often should the filter be changed?
      when should the strawberries be planted?
      when does the nanny come back?
      who looks after the dog during the holidays?
      what time does the dance class start?
      which paint for the bedroom?
      what to do about greenfly
      getting rid of the moss
      shoulder exercises
      the dentist's advice
      tips for running longer
      tips for the job interview
      aunt Lucy's pie recipe
      apple pie with cinnamon
      hotel in Lisbon
      hiking in the Alps
      cycling along the coast in June
      museums of Florence
      novel about the war
      book by Agatha Christie
      first trains and coal
      choosing a school for Tom
      gift ideas for Paul
      rainy season
      broken printers
      late deliveries
      unhappy customer in April
      why did the newsletter fail in May?
      who signed the contract with the printer?
      did sales grow after the new campaign?
      What do my notes say about {}?
      What did I write about {}?
      What had I noted on {}?
      Find what I wrote about {}
      Find the note where I mention {}
      Search my notes for {}
      Search my vault for anything on {}
      Where did I talk about {}?
      Where am I with {}?
      What is the status of the {} project?
      How far along is the kitchen renovation?
      What did I decide about {}?
      Why did I choose {}?
      What was my conclusion on {}?
      What are my ideas on {}?
      Which questions did I leave open about {}?
      Which notes mention {}?
      How many notes do I have on {}?
      Do I already have a note on {}?
      Have I thought about {} before?
      Do I contradict myself on {}?
      Are there contradictions in my thinking on {}?
      Remind me what Mary said about {}
      Remind me of the points from Monday's meeting
      What was said about {} in the meeting?
      What budget had we planned for {}?
      What was the plan for {}?
      What were the next steps for {}?
      When is the {} project due?
      When did I last see the doctor?
      Who is in charge of {} on the team?
      What have I read about {} this year?
      What did I learn from that book on {}?
      Which books have I read on {}?
      Give me an overview of my readings on {}
      Summarize my notes on {}
      Summarize my notes from this week
      Sum up what I know about {}
      Summarize the {} folder
      Compare my two notes on {}
      How is my note on {} related to the one on {}?
      Show me my latest notes
      What did I work on yesterday?
      What was my journal about in March?
      What were my goals for the year?
      Do you remember what I said about {}?
      What is the code of the gate?
      Where did I put my passport?
      What did the doctor recommend?
      Who was there on Thursday?
      What did we agree on with the landlord?
      Has my opinion on {} changed?
      Which tasks are left for {}?
      According to my notes, is {} worth it?
      According to my journal, how did I sleep this week?`,
    edit: `
      Create a note about {}
      Create a card on {}
      Write a note that sums up {}
      Draft a summary note on {}
      Add a note on {} to my Projects folder
      Add a paragraph about {} to this note
      Add {} to my shopping list
      Add a "{}" section at the end
      Add a link to the note on {}
      Write down this idea: {}
      Note that the meeting moved to Thursday
      Save this answer to my notes
      Save that in a new note
      Keep a record of our chat about {}
      Make me a study sheet on {}
      Make flashcards about {}
      Generate a quiz on {}
      I'd like a quiz on {}
      Prepare the minutes of the meeting on {}
      Link this note to those about {}
      Connect my notes on {} together
      Fix the spelling in this note
      Correct the mistakes in the text
      Rephrase the second paragraph
      Shorten the introduction of the note
      Replace {} with {} in the note
      Delete the last sentence of my note
      Translate this note into French
      Update the note on {}
      Make the title plural
      Rename this note to "{}"
      Move this note to the {} folder
      Turn this list into a table
      Complete my note on {} with an example
      Split this note into several cards
      Tag my notes on {}
      Write the rest of this text
      Check off the task "call {}"`,
    page: `
      Create a web page about {}
      Build a website to present {}
      Make me a dashboard about {}
      Make a visual page that explains {}
      Generate a landing page for {}
      I want an illustrated guide to {}
      I'd like a dashboard of my readings on {}
      Build an interactive page on {}
      Design a showcase site for {}
      Prepare a nice HTML page about {}
      Change the background colour of the page
      Add a contact section to the web page`,
    code: `
      Write a Python script that sorts {}
      Write a JavaScript function that computes {}
      Code me a program to manage {}
      Generate a bash script to rename files
      Make a function that checks an email address
      Create a script that downloads {}
      Write SQL code to count {}
      Program a small game in JavaScript
      Give me the code of a timer in Python
      Automate the export of {} with a script`,
  },
  es: {
    chat: `
      Hola, ¿cómo estás hoy?
      Muchas gracias, está muy claro
      ¡gracias Kivo!
      Buenas noches, hasta mañana
      ¿Qué es {}?
      ¿Qué significa exactamente {}?
      Explícame {} de forma sencilla
      Explica {} como si tuviera diez años
      ¿Cómo funciona {}?
      ¿Por qué {} es tan importante en la historia?
      ¿Quién inventó {}?
      ¿Cuál es el origen de {}?
      ¿Qué diferencia hay entre {} y {}?
      ¿Cuáles son las ventajas y los inconvenientes de {}?
      ¿Qué libros recomiendas sobre {}?
      Dame tres ideas de título para una charla sobre {}
      Da ejemplos de {} en la vida diaria
      Cuéntame un chiste sobre {}
      Cuenta una curiosidad histórica
      ¿Cuál es la capital de Perú?
      ¿Cuánto es el 12 % de 340?
      ¿Qué distancia hay entre París y Roma?
      ¿Qué hora es en Tokio?
      ¿Qué tiempo hace en Islandia en invierno?
      Traduce «buena suerte» al inglés
      ¿Cómo se dice {} en francés?
      ¿Hay que dormir ocho horas?
      ¿Es bueno {} para la salud?
      ¿Es posible aprender {} en un mes?
      ¿Qué opinas de {}?
      ¿Prefieres {} o {}?
      ¿Puedes ayudarme a entender {}?
      ¿Cómo aprender {} rápidamente?
      ¿Cómo mantener la concentración al trabajar en casa?
      Aconséjame un método para aprender {}
      Me aburro, háblame de {}
      No entiendo nada de {}
      ¿Cuándo fue la revolución rusa?
      ¿En qué año salió esa película?
      ¿Cuántas calorías tiene una manzana?
      ¿Cuál es la fórmula del área de un círculo?
      Resuelve 3x + 4 = 19
      ¿Los gatos ven en la oscuridad?
      ¿Qué significa este refrán?
      Me duele la cabeza, ¿qué hago?
      No consigo dormir, ¿qué puedo hacer?
      Dame una receta de gazpacho
      Traduce «está lloviendo» al alemán
      Traduce esta frase al italiano: dónde está la estación
      ¿Qué película ver esta noche?
      ¿Cuánto tarda en cocerse el arroz?
      Cuéntame un cuento
      ¿Qué regalar a un niño de seis años?
      ¿Eres una inteligencia artificial?
      Más corto por favor
      ¿Puedes reformular tu respuesta?
      Sigue`,
    vault: `
      palacios de Pekín
      jardines de Shanghái
      noche en tren
      ¿qué deporte ayuda a dormir?
      {} en casa
      material para {}
      ¿qué infusión calma la tos?
      ¿qué mueble cabe en el pasillo?
      ¿qué vitamina falta en el análisis?
      sopa de verduras
      tallas de zapatos
      cartas del banco
      mercados de Sevilla
      fin de semana en el camping
      problemas de {}
      tratamiento contra {}
      fechas para {}
      {} en junio
      {} con los niños
      {} el año pasado
      facturas sin pagar
      modelos de carta
      formulario de inscripción
      dolor de cabeza
      dolores de muelas
      picaduras de avispa
      playas de Cerdeña
      iglesias de Roma
      noche en el refugio
      receta de sopa
      recetas de pan
      ensalada de pasta
      zumo de naranja
      alquiler del coche
      preguntas de los alumnos en clase
      ¿qué postura alivia el cuello?
      {}
      {} y {}
      el precio de {}
      detalles para {}
      lista para {}
      cita para {}
      presupuesto de {}
      dirección del taller
      número de serie del lavavajillas
      neumáticos de invierno
      vacunas del gato
      garantía de la nevera
      ¿qué taller hace la revisión?
      ¿cuánto costó arreglar el tejado?
      ¿cuánto pagamos de luz?
      ¿cuántos gramos de harina lleva el bizcocho?
      ¿cuántas personas vienen a la cena?
      ¿cuándo hay que plantar las fresas?
      ¿cuándo vuelve la niñera?
      ¿quién cuida del perro en vacaciones?
      ¿a qué hora empieza la clase de baile?
      ¿hasta qué día abre la piscina?
      ¿qué pintura para el dormitorio?
      ¿qué crema alivia la rodilla?
      qué hacer con los pulgones
      dolor de garganta
      ejercicios para el hombro
      consejos del dentista
      receta de la tarta de la tía Lucía
      tarta de manzana con canela
      crema caliente de calabaza
      hotel en Lisboa
      excursión por los Pirineos
      museos de Florencia
      novela sobre la guerra
      libro de Benedetti
      ideas de regalo para Pablo
      quejas de los vecinos en la reunión
      retraso en la entrega del sofá
      poda de los rosales
      luz para las plantas
      el cliente enfadado de marzo
      ¿Qué dicen mis notas sobre {}?
      ¿Qué escribí sobre {}?
      ¿Qué había anotado sobre {}?
      Encuentra lo que escribí sobre {}
      Encuentra la nota donde hablo de {}
      Busca {} en mis notas
      Busca en mi bóveda todo lo que trate de {}
      ¿Dónde hablé de {}?
      ¿Cómo voy con {}?
      ¿Cómo va el proyecto {}?
      ¿Cómo va la obra de la cocina?
      ¿Qué decidí sobre {}?
      ¿Por qué elegí {}?
      ¿Cuál fue mi conclusión sobre {}?
      ¿Cuáles son mis ideas sobre {}?
      ¿Qué preguntas dejé abiertas sobre {}?
      ¿Qué notas hablan de {}?
      ¿Cuántas notas tengo sobre {}?
      ¿Ya tengo una nota sobre {}?
      ¿Ya había pensado en {}?
      ¿Me contradigo sobre {}?
      ¿Hay contradicciones en mis ideas sobre {}?
      Recuérdame lo que dijo María sobre {}
      Recuérdame los puntos de la reunión del lunes
      ¿Qué se dijo en la reunión sobre {}?
      ¿Qué presupuesto habíamos previsto para {}?
      ¿Cuál era el plan para {}?
      ¿Cuáles eran los próximos pasos para {}?
      ¿Cuándo se entrega el proyecto {}?
      ¿Cuándo fui al médico por última vez?
      ¿Quién se encarga de {} en el equipo?
      ¿Qué he leído sobre {} este año?
      ¿Qué aprendí de ese libro sobre {}?
      ¿Qué libros he leído sobre {}?
      Haz un repaso de mis lecturas sobre {}
      Haz la síntesis de mis notas sobre {}
      Resume mis notas de la semana
      Resume lo que sé de {}
      Resume la carpeta {}
      Compara mis dos notas sobre {}
      ¿Qué relación hay entre mi nota sobre {} y la de {}?
      Muéstrame mis últimas notas
      ¿En qué trabajé ayer?
      ¿De qué hablaba mi diario en marzo?
      ¿Cuáles eran mis objetivos del año?
      ¿Te acuerdas de lo que dije sobre {}?
      ¿Cuál es el código del portal?
      ¿Dónde guardé mi pasaporte?
      ¿Qué me recomendó el médico?
      ¿Quién estaba el jueves?
      ¿Qué acordamos con el casero?
      ¿Ha cambiado mi opinión sobre {}?
      ¿Qué tareas me quedan para {}?
      Según mis notas, ¿vale la pena {}?
      Según mi diario, ¿cómo dormí esta semana?`,
    edit: `
      Crea una nota sobre {}
      Crea una ficha sobre {}
      Escribe una nota que resuma {}
      Redacta una nota de síntesis sobre {}
      Añade una nota sobre {} a mi carpeta Proyectos
      Añade un párrafo sobre {} a esta nota
      Añade {} a mi lista de la compra
      Añade una sección «{}» al final
      Añade un enlace a la nota sobre {}
      Apunta esta idea: {}
      Anota que la reunión pasa al jueves
      Guarda esta respuesta en mis notas
      Guarda eso en una nota nueva
      Deja constancia de nuestra charla sobre {}
      Hazme una ficha de repaso sobre {}
      Hazme unas flashcards sobre {}
      Genera un quiz sobre {}
      Quisiera un quiz sobre {}
      Prepara el acta de la reunión sobre {}
      Enlaza esta nota con las que hablan de {}
      Conecta mis notas sobre {} entre sí
      Corrige la ortografía de esta nota
      Corrige los errores del texto
      Reformula el segundo párrafo
      Acorta la introducción de la nota
      Sustituye {} por {} en la nota
      Borra la última frase de mi nota
      Traduce esta nota al inglés
      Actualiza la nota sobre {}
      Pon el título en plural
      Cambia el nombre de esta nota a «{}»
      Mueve esta nota a la carpeta {}
      Convierte esta lista en una tabla
      Completa mi nota sobre {} con un ejemplo
      Divide esta nota en varias fichas
      Etiqueta mis notas sobre {}
      Escribe la continuación de este texto
      Marca la tarea «llamar a {}»`,
    page: `
      Crea una página web sobre {}
      Crea un sitio para presentar {}
      Hazme un panel de control sobre {}
      Haz una página visual que explique {}
      Genera una landing page para {}
      Quiero una guía ilustrada sobre {}
      Quisiera un dashboard de mis lecturas sobre {}
      Construye una página interactiva sobre {}
      Diseña un sitio web para {}
      Prepara una bonita página HTML sobre {}
      Cambia el color de fondo de la página
      Añade una sección de contacto a la página web`,
    code: `
      Escribe un script de Python que ordene {}
      Escribe una función de JavaScript que calcule {}
      Prográmame una aplicación para gestionar {}
      Genera un script de bash para renombrar archivos
      Haz una función que compruebe un correo electrónico
      Crea un script que descargue {}
      Escribe código SQL para contar {}
      Programa un pequeño juego en JavaScript
      Dame el código de un temporizador en Python
      Automatiza la exportación de {} con un script`,
  },
};

/** Any of them may stand in any message: a subject alone says nothing of what is wanted. */
export const SUBJECTS: Readonly<Record<Language, string>> = {
  fr: `le café, la photosynthèse, une baleine, les baleines, le sommeil, Linux, l'entropie, le stoïcisme,
    la permaculture, la retraite, le budget, le marketing, la guerre froide, Berlin, le Japon, le piano,
    l'anglais, la méditation, le jeûne, le vélo, la course à pied, un potager, la cuisine, le pain au levain,
    l'intelligence artificielle, la blockchain, le droit du travail, les impôts, une hypothèque, l'immobilier,
    la Bourse, l'inflation, Kant, Nietzsche, le bouddhisme, la mémoire, la dopamine, le diabète, les vaccins,
    un contrat, la stratégie, le recrutement, les réunions, la productivité, le télétravail, les enfants,
    le déménagement, les vacances, le mariage, la thèse, le mémoire, un podcast, la photographie, le cinéma,
    l'énergie solaire, les pompes à chaleur, les volcans, les trous noirs, la relativité, les abeilles, Marie, Thomas, Sophie Lambert, Atlas,
    le site du client, la refonte du catalogue, un mur porteur, l'isolation, le fromage, le chocolat noir,
    les jeux de société, l'architecture gothique, Venise, le droit d'auteur, la grammaire, les champignons,
    la psychologie du deuil, l'anxiété, la confiance en soi, un entretien d'embauche, le syndicat,
    la géothermie, les dinosaures, Jupiter, un microscope, l'aquarelle, la poterie, le jazz, Beethoven,
    les échecs, Kubernetes, la cybersécurité, les mots de passe, l'ergonomie, la philosophie des sciences`,
  en: `coffee, photosynthesis, a whale, whales, sleep, Linux, entropy, stoicism, permaculture, retirement,
    the budget, marketing, the cold war, Berlin, Japan, the piano, French, meditation, fasting, cycling,
    running, a vegetable garden, the kitchen, sourdough bread, artificial intelligence, blockchain,
    employment law, taxes, a mortgage, real estate, the stock market, inflation, Kant, Nietzsche, Buddhism,
    memory, dopamine, diabetes, vaccines, a contract, strategy, hiring, meetings, productivity, remote work,
    children, the move, the holidays, the wedding, the thesis, a podcast, photography, cinema, solar energy,
    heat pumps, volcanoes, black holes, relativity, bees, the onboarding, Mary, Thomas, Sophie Lambert,
    Atlas, the client's website, the catalogue redesign, a load-bearing wall, insulation, cheese,
    dark chocolate, board games, gothic architecture, Venice, copyright, grammar, mushrooms,
    the psychology of grief, anxiety, self-confidence, a job interview, the union, dinosaurs, Jupiter,
    a microscope, watercolour, pottery, jazz, Beethoven, chess, Kubernetes, cybersecurity, passwords,
    ergonomics, the philosophy of science, quantum physics, knitting, weather forecasts`,
  es: `el café, la fotosíntesis, una ballena, las ballenas, el sueño, Linux, la entropía, el estoicismo,
    la permacultura, la jubilación, el presupuesto, el marketing, la guerra fría, Berlín, Japón, el piano,
    el inglés, la meditación, el ayuno, la bicicleta, correr, un huerto, la cocina, el pan de masa madre,
    la inteligencia artificial, la blockchain, el derecho laboral, los impuestos, una hipoteca,
    el mercado inmobiliario, la bolsa, la inflación, Kant, Nietzsche, el budismo, la memoria, la dopamina,
    la diabetes, las vacunas, un contrato, la estrategia, la contratación, las reuniones, la productividad,
    el teletrabajo, los niños, la mudanza, las vacaciones, la boda, la tesis, un pódcast, la fotografía,
    el cine, la energía solar, las bombas de calor, los volcanes, los agujeros negros, las abejas,
    María, Tomás, Sofía Lambert, Atlas, la web del cliente, el rediseño del catálogo, un muro de carga,
    el aislamiento, el queso, el chocolate negro, los juegos de mesa, la arquitectura gótica, Venecia,
    los derechos de autor, la gramática, las setas, la psicología del duelo, la ansiedad, la autoestima,
    una entrevista de trabajo, el sindicato, los dinosaurios, Júpiter, un microscopio, la acuarela,
    la cerámica, el jazz, Beethoven, el ajedrez, Kubernetes, la ciberseguridad, las contraseñas`,
};
