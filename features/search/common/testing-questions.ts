// Notes of an ordinary life in three languages, and what somebody asks to find them again: in other
// forms of their words, in whole sentences, and sometimes in words of their own. For tests.

/** By path. */
export const ASKED_NOTES: Readonly<Record<string, string>> = {
  'Maison/Chaudière.md':
    '# Chaudière\n\nLe technicien est passé le 12 octobre. Il a remplacé le joint de la pompe et purgé les radiateurs.\n\n## Entretien\nContrat annuel chez Thermaval, 140 euros. Pression idéale : 1,5 bar.',
  'Maison/Fuite salle de bain.md':
    'Une tache humide au plafond du couloir. Le plombier pense au siphon de la douche.\n\nDéclaration envoyée à l’assurance le lendemain, avec trois photos.',
  'Maison/Travaux cuisine.md':
    '# Travaux cuisine\n\nDevis du menuisier : 8 400 euros pour les meubles, plan de travail en chêne.\n\n- Carrelage blanc mat\n- Deux prises de plus près de l’évier',
  'Maison/Impôts fonciers.md':
    'La taxe foncière a augmenté de 9 % cette année. Mensualisation demandée sur le site des impôts avant le 30 juin.',
  'Santé/Migraines.md':
    '# Migraines\n\nElles viennent surtout après une nuit courte ou un repas sauté.\n\n## Ce qui aide\nUne pièce sombre, de l’eau, et le traitement pris dès les premiers signes.',
  'Santé/Allergies de Léo.md':
    'Léo réagit aux arachides et aux noix de cajou. Toujours deux stylos d’adrénaline dans son sac d’école.',
  'Santé/Vaccins voyage.md':
    'Avant le Pérou : fièvre jaune, hépatite A, rappel du tétanos. Rendez-vous au centre de vaccination six semaines avant le départ.',
  'Santé/Kiné genou.md':
    'Exercices pour le genou gauche : la chaise contre le mur, trois fois une minute, puis des étirements du mollet. Pas de course avant avril.',
  'Décisions/Décision — arrêter le café.md':
    'Je ne dors plus après seize heures de travail nerveux. Remplacé par de la chicorée et du thé vert.',
  'Décisions/Décision — quitter le syndic.md':
    'Charges opaques, aucun suivi des réparations. Vote en assemblée générale, nouveau gestionnaire à partir de janvier.',
  'Lectures/La ville résiliente.md':
    '---\ntags: [urbanisme, climat]\n---\n# La ville résiliente\n\nL’autrice défend les rues plantées contre les îlots de chaleur. Les sols perméables absorbent les orages.',
  'Lectures/Éloge de la lenteur.md':
    'Ralentir n’est pas renoncer. Carl Honoré montre que la vitesse permanente détruit l’attention et les repas partagés.',
  'Lectures/Histoire du sel.md':
    'La gabelle, impôt sur le sel, nourrit la colère avant 1789. Les routes commerciales suivaient les marais salants.',
  'Travail/Entretien annuel.md':
    '# Entretien annuel\n\nObjectifs : former deux collègues, réduire les délais de livraison.\n\n## À demander\nUne augmentation de 6 % et un jour de télétravail supplémentaire.',
  'Travail/Refonte du site.md':
    'La page d’accueil charge en quatre secondes. Compresser les images, supprimer le carrousel, réécrire le formulaire de contact.',
  'Travail/Réunion fournisseurs.md':
    'Présents : Sofia, Marc, Bruno. Le prix du carton grimpe encore ; on négocie un tarif fixe pour l’hiver.',
  'Travail/Onboarding Camille.md':
    'Première semaine : badge, accès au dépôt, déjeuner d’équipe. Parrain : Youssef.',
  'Cuisine/Pain au levain.md':
    '# Pain au levain\n\nNourrir le levain la veille. Pâte hydratée à 72 %, quatre rabats, une nuit au frais.\n\n## Cuisson\nCocotte brûlante, 25 minutes couvert, 20 minutes découvert.',
  'Cuisine/Confiture d’abricots.md':
    'Deux kilos de fruits, un kilo deux cents de sucre, le jus d’un citron. Macération toute la nuit, puis cuire à gros bouillons.',
  'Cuisine/Couscous de Mamie.md':
    'La semoule se roule à la main avec de l’huile d’olive. Pois chiches trempés la veille, navets et courgettes en fin de cuisson.',
  'Jardin/Tomates.md':
    'Semis au chaud début mars, repiquage après les saints de glace. Le mildiou arrive avec les pluies de juillet : purin de prêle.',
  'Jardin/Ruche.md':
    'La reine est marquée en bleu. Traitement contre le varroa en août, hausse retirée, 14 kilos de miel récoltés.',
  'Jardin/Taille des pommiers.md':
    'Tailler en février, hors gel. Ouvrir le centre de l’arbre, couper les gourmands, cicatriser les grosses plaies.',
  'Voyages/Bretagne à vélo.md':
    'De Roscoff à Nantes par le canal, 380 kilomètres en six jours. Camping municipal de Josselin très calme.',
  'Voyages/Japon.md':
    '# Japon\n\nPass ferroviaire à réserver avant le départ.\n\n## Kyoto\nLe temple Ryoan-ji à l’ouverture, avant les groupes. Dormir dans un ryokan au moins une nuit.',
  'Argent/Budget 2026.md':
    '# Budget 2026\n\nLoyer 980, courses 450, transport 90. Épargne automatique de 300 euros le premier du mois.',
  'Argent/Assurance auto.md':
    'La voiture est assurée au tiers étendu. Franchise de 350 euros pour le bris de glace. Résiliation possible à tout moment après un an.',
  'Famille/Anniversaire de Jeanne.md':
    'Quarante ans le 3 mai. Surprise au bord du lac, gâteau aux framboises, liste des invités chez Paul.',
  'Famille/Succession de Papi.md':
    'Le notaire attend l’acte de naissance et le livret de famille. Partage prévu à parts égales entre les trois enfants.',
  'Idées/Atelier de réparation.md':
    'Ouvrir le samedi un lieu où les voisins réparent grille-pain, lampes et vélos. La mairie prêterait la salle.',

  'House/Solar panels.md':
    '# Solar panels\n\nTwelve panels on the south roof, 4.8 kW. The installer recommends cleaning them every spring.\n\n## Subsidy\nApply to the regional office within three months of the installation.',
  'House/Wifi and router.md':
    'The router sits behind the bookshelf. Guest network name: Lighthouse. Restart it when the attic loses the signal.',
  'Health/Sleep.md':
    '# Sleep\n\nNo screens after ten. The bedroom stays at eighteen degrees. Waking up at the same hour matters more than going to bed early.',
  'Health/Dentist.md':
    'Crown on the upper left molar, two appointments. Dr. Alvarez suggests a night guard because I grind my teeth.',
  'Work/Hiring a designer.md':
    'Three candidates after the portfolio review. Ask each of them to critique our signup screen. Salary band approved by Nora.',
  'Work/Incident 14 March.md':
    '# Incident 14 March\n\nThe payment service was down for 42 minutes. An expired certificate broke every request.\n\n## Follow-up\nAlert thirty days before any certificate expires.',
  'Work/Pricing experiment.md':
    'Two plans instead of four. Conversion rose by a third, while refunds stayed flat. Keep the yearly discount.',
  'Work/How I run retrospectives.md':
    'Start with silence and sticky notes. Vote on two topics only. Every action has one owner and one date.',
  'Reading/Deep work.md':
    'Cal Newport argues that focus is a skill that one trains. Batch shallow tasks, and protect the mornings.',
  'Reading/The origin of cities.md':
    'Farming came first, walls later. Uruk kept its accounts on clay tablets, mostly barley and beer.',
  'Reading/Thinking in bets.md':
    'A good decision can end badly. Judge the process rather than the outcome, and say how sure you are.',
  'Ideas/Neighbourhood library.md':
    'A wooden box at the corner where people leave books and take others. It needs a roof that survives the rain.',
  'Ideas/Podcast on rivers.md':
    'Each episode follows one river from its spring to the sea. First guests: a lock keeper and an eel fisher.',
  'Travel/Scotland.md':
    'The West Highland Way in seven days. Midges from June on, so go in May. Book the hostel in Kinlochleven early.',
  'Learning/Piano.md':
    'Left hand alone, slowly, with the metronome at sixty. The Satie piece needs softer pedalling in the second part.',

  'Casa/Alquiler del piso.md':
    '# Alquiler del piso\n\nEl contrato termina en septiembre. El propietario pide dos meses de fianza y un aval bancario.',
  'Casa/Lavadora.md':
    'Hace ruido al centrifugar. El rodamiento está gastado; la reparación cuesta 120 euros y una nueva 380.',
  'Salud/Dolor de espalda.md':
    'Empieza después de muchas horas sentado. Nadar dos veces por semana y levantar la pantalla han ayudado mucho.',
  'Salud/Análisis de sangre.md':
    'El hierro sigue bajo. Repetir los análisis en tres meses y comer más lentejas y espinacas.',
  'Trabajo/Feria de Valencia.md':
    'Expositor de nueve metros, cuarenta contactos nuevos. Enviar las muestras antes del viernes.',
  'Trabajo/Curso de ventas.md':
    'Escuchar antes de proponer. Las objeciones son preguntas disfrazadas. Practicar la llamada en frío con Irene.',
  'Cocina/Tortilla de patatas.md':
    'Patatas en láminas finas, cebolla dulce, seis huevos. Dejar reposar la mezcla diez minutos antes de cuajarla.',
  'Cocina/Gazpacho.md':
    'Tomates muy maduros, pepino, pimiento verde y un trozo de pan. Enfriar al menos dos horas.',
  'Viajes/Camino de Santiago.md':
    'Salida desde Sarria, cinco etapas. Los albergues se llenan a mediodía. Llevar calcetines de lana contra las ampollas.',
  'Lecturas/Cien años de soledad.md':
    'Macondo nace y desaparece con los Buendía. El hielo, la lluvia interminable y las mariposas amarillas.',
  'Ideas/Huerto en la azotea.md':
    'Cajones de madera, riego por goteo y sombra en agosto. Preguntar a la comunidad si el techo aguanta el peso.',
  'Familia/Boda de Lucía.md':
    'Ceremonia en el jardín de los abuelos. El fotógrafo cobra por hora; la banda toca hasta la una.',
};

/** What is asked, with the note that answers. */
export const QUESTIONS: readonly (readonly [question: string, path: string])[] = [
  ['quand a-t-on réparé la chaudière ?', 'Maison/Chaudière.md'],
  ['pression des radiateurs', 'Maison/Chaudière.md'],
  ['combien coûte le contrat d’entretien annuel du chauffage ?', 'Maison/Chaudière.md'],
  ['taches humides au plafond', 'Maison/Fuite salle de bain.md'],
  ['qu’a dit le plombier sur la douche ?', 'Maison/Fuite salle de bain.md'],
  ['devis menuisiers', 'Maison/Travaux cuisine.md'],
  ['quel carrelage pour la cuisine ?', 'Maison/Travaux cuisine.md'],
  ['augmentation de la taxe foncière', 'Maison/Impôts fonciers.md'],
  ['mensualiser mes impots', 'Maison/Impôts fonciers.md'],
  ['Qu’est-ce que j’ai écrit sur la migraine ?', 'Santé/Migraines.md'],
  ['que faire contre les migraines', 'Santé/Migraines.md'],
  ['allergie aux cacahuètes de Léo', 'Santé/Allergies de Léo.md'],
  ['adrenaline école', 'Santé/Allergies de Léo.md'],
  ['quels vaccins pour le Pérou ?', 'Santé/Vaccins voyage.md'],
  ['vaccination fievre jaune', 'Santé/Vaccins voyage.md'],
  ['exercice pour mon genou', 'Santé/Kiné genou.md'],
  ['quand puis-je recommencer à courir avec mon genou ?', 'Santé/Kiné genou.md'],
  ['pourquoi ai-je arrêté le café ?', 'Décisions/Décision — arrêter le café.md'],
  ['j’ai abandonné le café', 'Décisions/Décision — arrêter le café.md'],
  ['changement de syndic', 'Décisions/Décision — quitter le syndic.md'],
  [
    'réparation suivie par le gestionnaire de l’immeuble',
    'Décisions/Décision — quitter le syndic.md',
  ],
  ['îlot de chaleur en ville', 'Lectures/La ville résiliente.md'],
  ['livre sur l’urbanisme et le climat', 'Lectures/La ville résiliente.md'],
  ['Carl Honoré', 'Lectures/Éloge de la lenteur.md'],
  ['notes de lecture sur la lenteur', 'Lectures/Éloge de la lenteur.md'],
  ['impôt sur le sel avant la révolution', 'Lectures/Histoire du sel.md'],
  ['marais salant', 'Lectures/Histoire du sel.md'],
  ['demander une augmentation à mon entretien', 'Travail/Entretien annuel.md'],
  ['jours de télétravail', 'Travail/Entretien annuel.md'],
  ['pourquoi le site est-il lent à charger ?', 'Travail/Refonte du site.md'],
  ['formulaires de contact', 'Travail/Refonte du site.md'],
  ['prix du carton', 'Travail/Réunion fournisseurs.md'],
  ['négociation avec le fournisseur', 'Travail/Réunion fournisseurs.md'],
  ['arrivée de Camille première semaine', 'Travail/Onboarding Camille.md'],
  ['température et durée de cuisson du pain', 'Cuisine/Pain au levain.md'],
  ['recette pains levains', 'Cuisine/Pain au levain.md'],
  ['confiture abricot sucre', 'Cuisine/Confiture d’abricots.md'],
  ['le couscous de ma grand-mère', 'Cuisine/Couscous de Mamie.md'],
  ['pois chiche', 'Cuisine/Couscous de Mamie.md'],
  ['quand semer les tomates ?', 'Jardin/Tomates.md'],
  ['traiter le mildiou', 'Jardin/Tomates.md'],
  ['récolte de miel des abeilles', 'Jardin/Ruche.md'],
  ['traitements varroa', 'Jardin/Ruche.md'],
  ['comment tailler un pommier', 'Jardin/Taille des pommiers.md'],
  ['voyage à vélo le long du canal', 'Voyages/Bretagne à vélo.md'],
  ['camping Josselin', 'Voyages/Bretagne à vélo.md'],
  ['temples de Kyoto', 'Voyages/Japon.md'],
  ['nuit en ryokan', 'Voyages/Japon.md'],
  ['combien j’épargne par mois ?', 'Argent/Budget 2026.md'],
  ['franchise bris de glace', 'Argent/Assurance auto.md'],
  ['assurance de l’automobile', 'Argent/Assurance auto.md'],
  ['fête surprise pour Jeanne', 'Famille/Anniversaire de Jeanne.md'],
  ['papiers à donner au notaire', 'Famille/Succession de Papi.md'],
  ['réparer des objets entre voisins', 'Idées/Atelier de réparation.md'],

  ['how often should the panels be cleaned?', 'House/Solar panels.md'],
  ['solar subsidies', 'House/Solar panels.md'],
  ['guest wifi', 'House/Wifi and router.md'],
  ['restarting the router', 'House/Wifi and router.md'],
  ['what did I write about sleeping better?', 'Health/Sleep.md'],
  ['bedroom temperature', 'Health/Sleep.md'],
  ['grinding teeth at night', 'Health/Dentist.md'],
  ['conseils pour mieux dormir', 'Health/Sleep.md'],
  ['designer candidates', 'Work/Hiring a designer.md'],
  ['who approved the salary for the new hire?', 'Work/Hiring a designer.md'],
  ['why were payments down in March?', 'Work/Incident 14 March.md'],
  ['expired certificates', 'Work/Incident 14 March.md'],
  ['did conversion change with the new prices?', 'Work/Pricing experiment.md'],
  ['yearly discounts', 'Work/Pricing experiment.md'],
  ['tips for a good retrospective', 'Work/How I run retrospectives.md'],
  ['book about focusing by Newport', 'Reading/Deep work.md'],
  ['clay tablet accounting', 'Reading/The origin of cities.md'],
  ['first cities and farming', 'Reading/The origin of cities.md'],
  ['judging decisions by their outcomes', 'Reading/Thinking in bets.md'],
  ['box where neighbours share books', 'Ideas/Neighbourhood library.md'],
  ['podcast episodes about a river', 'Ideas/Podcast on rivers.md'],
  ['walking the Highlands in May', 'Travel/Scotland.md'],
  ['midge season', 'Travel/Scotland.md'],
  ['practising piano with a metronome', 'Learning/Piano.md'],
  ['Satie', 'Learning/Piano.md'],

  ['¿cuándo termina el contrato de alquiler?', 'Casa/Alquiler del piso.md'],
  ['fianza del propietario', 'Casa/Alquiler del piso.md'],
  ['la lavadora hace mucho ruido', 'Casa/Lavadora.md'],
  ['¿reparar la lavadora o comprar otra?', 'Casa/Lavadora.md'],
  ['dolores de espalda', 'Salud/Dolor de espalda.md'],
  ['¿qué ejercicio ayuda a la espalda?', 'Salud/Dolor de espalda.md'],
  ['hierro bajo en la sangre', 'Salud/Análisis de sangre.md'],
  ['analisis sangre', 'Salud/Análisis de sangre.md'],
  ['contactos de la feria', 'Trabajo/Feria de Valencia.md'],
  ['objeciones de los clientes en una venta', 'Trabajo/Curso de ventas.md'],
  ['llamadas en frío', 'Trabajo/Curso de ventas.md'],
  ['receta de tortillas', 'Cocina/Tortilla de patatas.md'],
  ['¿cuántos huevos lleva la tortilla?', 'Cocina/Tortilla de patatas.md'],
  ['sopa fría de tomate', 'Cocina/Gazpacho.md'],
  ['etapas del camino de Santiago', 'Viajes/Camino de Santiago.md'],
  ['ampollas en los pies', 'Viajes/Camino de Santiago.md'],
  ['mariposa amarilla Macondo', 'Lecturas/Cien años de soledad.md'],
  ['¿qué escribí sobre el huerto?', 'Ideas/Huerto en la azotea.md'],
  ['riego por goteo', 'Ideas/Huerto en la azotea.md'],
  ['fotografo de la boda', 'Familia/Boda de Lucía.md'],
  ['¿hasta qué hora toca la banda?', 'Familia/Boda de Lucía.md'],
];
