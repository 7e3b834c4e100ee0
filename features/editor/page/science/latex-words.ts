// What LaTeX commands are called and by which words they are found: French, English, Spanish.

/** The name, then the words. */
export const LATEX_WORDS = {
  '\\frac': [
    'Fraction: fraction|divise|quotient',
    'Fraction: fraction|divide|over',
    'Fracción: fracción|divide|cociente',
  ],
  '\\sqrt': [
    'Racine carrée: racine|racine carrée',
    'Square root: root|square root|sqrt',
    'Raíz cuadrada: raíz|raíz cuadrada',
  ],
  '\\sqrt[n]': [
    'Racine n-ième: racine n-ième|racine cubique',
    'n-th root: nth root|cube root',
    'Raíz n-ésima: raíz enésima|raíz cúbica',
  ],
  '^': [
    'Exposant: puissance|exposant|carré|au carré',
    'Superscript: power|exponent|squared',
    'Exponente: potencia|exponente|al cuadrado',
  ],
  _: ['Indice: indice', 'Subscript: subscript|index', 'Subíndice: subíndice|índice'],
  '\\sum': ['Somme: somme|sigma', 'Sum: sum|summation', 'Suma: suma|sumatorio'],
  '\\prod': ['Produit: produit', 'Product: product', 'Producto: producto|productorio'],
  '\\int': ['Intégrale: intégrale|integrale|primitive', 'Integral: integral', 'Integral: integral'],
  '\\iint': [
    'Intégrale double: intégrale double',
    'Double integral: double integral',
    'Integral doble: integral doble',
  ],
  '\\oint': [
    'Intégrale curviligne: intégrale curviligne|circulation',
    'Contour integral: contour integral',
    'Integral de contorno: integral de contorno',
  ],
  '\\lim': ['Limite: limite', 'Limit: limit', 'Límite: límite'],
  '\\binom': [
    'Coefficient binomial: binomial|combinaison|parmi',
    'Binomial coefficient: binomial|choose|combination',
    'Coeficiente binomial: binomial|combinación',
  ],
  '\\left(': [
    'Parenthèses ajustées: parenthèses|grandes parenthèses',
    'Auto-sized parentheses: parentheses|brackets',
    'Paréntesis ajustados: paréntesis',
  ],
  '\\left|': [
    'Valeur absolue: valeur absolue|module',
    'Absolute value: absolute value|modulus',
    'Valor absoluto: valor absoluto|módulo',
  ],
  '\\|': ['Norme: norme', 'Norm: norm', 'Norma: norma'],
  '\\begin{pmatrix}': ['Matrice 2×2: matrice|tableau', '2×2 matrix: matrix', 'Matriz 2×2: matriz'],
  '\\begin{cases}': [
    'Système / par morceaux: système|cas|accolade|fonction par morceaux',
    'Cases / piecewise: cases|piecewise|system',
    'Casos / a trozos: casos|sistema|a trozos',
  ],
  '\\begin{aligned}': [
    'Calcul aligné: aligné|étapes|calcul en lignes',
    'Aligned derivation: aligned|steps|derivation',
    'Cálculo alineado: alineado|pasos',
  ],
  '\\text': [
    'Texte dans la formule: texte|mots',
    'Text inside math: text|words',
    'Texto en la fórmula: texto|palabras',
  ],
  '\\overline': [
    'Barre au-dessus: surligné|conjugué|barre',
    'Overline: overline|conjugate',
    'Línea superior: línea superior|conjugado',
  ],
  '\\vec': ['Vecteur: vecteur|flèche', 'Vector: vector|arrow', 'Vector: vector|flecha'],
  '\\hat': [
    'Chapeau: chapeau|estimateur',
    'Hat: hat|estimator',
    'Circunflejo: circunflejo|estimador',
  ],
  '\\bar': [
    'Barre (moyenne): barre|moyenne',
    'Bar (mean): bar|mean|average',
    'Barra (media): barra|media|promedio',
  ],
  '\\dot': [
    'Dérivée temporelle: point|dérivée temporelle|vitesse',
    'Time derivative: dot|time derivative',
    'Derivada temporal: punto|derivada temporal',
  ],
  '\\times': [
    'Multiplié par: multiplié|fois|croix|produit vectoriel',
    'Times: times|multiply|cross product',
    'Por: por|multiplicado|producto vectorial',
  ],
  '\\cdot': [
    'Point (produit): point|produit scalaire',
    'Dot: dot|dot product',
    'Punto (producto): punto|producto escalar',
  ],
  '\\div': [
    'Division: division|divisé',
    'Division: division|divided',
    'División: división|dividido',
  ],
  '\\pm': [
    'Plus ou moins: plus ou moins',
    'Plus or minus: plus or minus',
    'Más menos: más menos|más o menos',
  ],
  '\\partial': [
    'Dérivée partielle: dérivée partielle|rond',
    'Partial derivative: partial derivative',
    'Derivada parcial: derivada parcial',
  ],
  '\\frac{d}{dx}': ['Dérivée: dérivée|derivee', 'Derivative: derivative', 'Derivada: derivada'],
  '\\nabla': [
    'Nabla (gradient): nabla|gradient|divergence|rotationnel',
    'Nabla (gradient): nabla|gradient|divergence|curl',
    'Nabla (gradiente): nabla|gradiente|divergencia|rotacional',
  ],
  '\\infty': ['Infini: infini', 'Infinity: infinity|infinite', 'Infinito: infinito'],
  '\\circ': ['Degré: degré|degrés|rond', 'Degree: degree|degrees', 'Grado: grado|grados'],
  '\\%': [
    'Pour cent: pour cent|pourcentage',
    'Percent: percent|percentage',
    'Por ciento: por ciento|porcentaje',
  ],
  '\\,\\mathrm{d}x': [
    'Différentielle: différentielle|dx',
    'Differential: differential|dx',
    'Diferencial: diferencial|dx',
  ],
  '\\neq': [
    'Différent de: différent|non égal|pas égal',
    'Not equal: not equal|different',
    'Distinto de: distinto|no igual|diferente',
  ],
  '\\approx': [
    'Environ: environ|approximativement|à peu près',
    'Approximately: approximately|about|roughly',
    'Aproximadamente: aproximadamente|casi',
  ],
  '\\leq': [
    'Inférieur ou égal: inférieur ou égal|plus petit ou égal|inferieur',
    'Less than or equal: less than or equal|at most',
    'Menor o igual: menor o igual|como máximo',
  ],
  '\\geq': [
    'Supérieur ou égal: supérieur ou égal|plus grand ou égal|superieur',
    'Greater than or equal: greater than or equal|at least',
    'Mayor o igual: mayor o igual|al menos',
  ],
  '\\ll': [
    'Très inférieur: très inférieur|négligeable devant',
    'Much less than: much less than',
    'Mucho menor: mucho menor',
  ],
  '\\equiv': [
    'Équivalent / congru: équivalent|congru|identique',
    'Equivalent / congruent: equivalent|congruent|identical',
    'Equivalente / congruente: equivalente|congruente',
  ],
  '\\propto': [
    'Proportionnel à: proportionnel',
    'Proportional to: proportional',
    'Proporcional a: proporcional',
  ],
  '\\sim': [
    'Suit la loi / semblable: suit la loi|semblable|distribution',
    'Distributed as / similar: distributed as|similar',
    'Sigue la ley / semejante: distribución|semejante',
  ],
  '\\to': ['Tend vers: tend vers|flèche', 'Tends to: tends to|arrow', 'Tiende a: tiende a|flecha'],
  '\\Rightarrow': [
    'Implique: implique|donc',
    'Implies: implies|therefore',
    'Implica: implica|por tanto',
  ],
  '\\Leftrightarrow': [
    'Équivaut à: équivaut|si et seulement si|équivalence',
    'If and only if: if and only if|iff|equivalence',
    'Si y solo si: si y solo si|equivale|equivalencia',
  ],
  '\\mapsto': [
    'Associe: associe|application',
    'Maps to: maps to|mapping',
    'Se asigna a: asigna|aplicación',
  ],
  '\\forall': [
    'Pour tout: pour tout|quel que soit',
    'For all: for all|for every',
    'Para todo: para todo',
  ],
  '\\exists': ['Il existe: il existe', 'There exists: there exists', 'Existe: existe'],
  '\\in': [
    'Appartient à: appartient|élément de|dans',
    'Element of: element of|belongs to',
    'Pertenece a: pertenece|elemento de',
  ],
  '\\notin': [
    'N’appartient pas à: n’appartient pas',
    'Not an element of: not an element of',
    'No pertenece a: no pertenece',
  ],
  '\\subset': [
    'Inclus dans: inclus|sous-ensemble',
    'Subset of: subset|included',
    'Subconjunto de: subconjunto|incluido',
  ],
  '\\cup': ['Union: union|réunion', 'Union: union', 'Unión: unión'],
  '\\cap': [
    'Intersection: intersection',
    'Intersection: intersection',
    'Intersección: intersección',
  ],
  '\\emptyset': [
    'Ensemble vide: ensemble vide',
    'Empty set: empty set',
    'Conjunto vacío: conjunto vacío',
  ],
  '\\mathbb{R}': [
    'Nombres réels: réels|reels|nombres réels|r',
    'Real numbers: reals|real numbers',
    'Números reales: reales|números reales',
  ],
  '\\mathbb{N}': [
    'Entiers naturels: naturels|entiers naturels',
    'Natural numbers: naturals|natural numbers',
    'Números naturales: naturales|números naturales',
  ],
  '\\mathbb{Z}': [
    'Entiers relatifs: entiers|entiers relatifs',
    'Integers: integers',
    'Números enteros: enteros|números enteros',
  ],
  '\\mathbb{Q}': [
    'Nombres rationnels: rationnels|nombres rationnels',
    'Rationals: rationals|rational numbers',
    'Números racionales: racionales|números racionales',
  ],
  '\\mathbb{C}': [
    'Nombres complexes: complexes|nombres complexes',
    'Complex numbers: complex numbers',
    'Números complejos: complejos|números complejos',
  ],
  '\\sin': ['Sinus: sinus', 'Sine: sine', 'Seno: seno'],
  '\\cos': ['Cosinus: cosinus', 'Cosine: cosine', 'Coseno: coseno'],
  '\\tan': ['Tangente: tangente', 'Tangent: tangent', 'Tangente: tangente'],
  '\\ln': [
    'Logarithme népérien: logarithme népérien|logarithme naturel',
    'Natural logarithm: natural logarithm',
    'Logaritmo natural: logaritmo natural|logaritmo neperiano',
  ],
  '\\log': ['Logarithme: logarithme', 'Logarithm: logarithm', 'Logaritmo: logaritmo'],
  '\\exp': ['Exponentielle: exponentielle', 'Exponential: exponential', 'Exponencial: exponencial'],
  '\\max': ['Maximum: maximum', 'Maximum: maximum', 'Máximo: máximo'],
  '\\min': ['Minimum: minimum', 'Minimum: minimum', 'Mínimo: mínimo'],
  '\\ce': [
    'Formule ou réaction chimique: chimie|molécule|formule chimique|réaction|ion',
    'Chemical formula or reaction: chemistry|chemical|reaction|ion',
    'Fórmula o reacción química: química|reacción|ion',
  ],
  '\\ce{->}': [
    'Réaction: réaction|donne',
    'Reaction: reaction|yields',
    'Reacción: reacción|produce',
  ],
  '\\ce{<=>}': [
    'Équilibre chimique: équilibre chimique|équilibre',
    'Chemical equilibrium: chemical equilibrium|equilibrium',
    'Equilibrio químico: equilibrio químico|equilibrio',
  ],
} as const satisfies Readonly<Record<string, readonly [fr: string, en: string, es: string]>>;
