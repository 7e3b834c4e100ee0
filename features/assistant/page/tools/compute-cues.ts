// Whether a question holds a sum or a date to work out.

const WORDS =
  'combien font|calcule|calculate|how much is|cuánto es|calcula|pourcentage|percent|porcentaje|' +
  'quel jour|what day|qué día|quelle date|what date|qué fecha|' +
  'combien de jours|how many days|cuántos días|' +
  'dans \\d+ (?:jours?|semaines?|mois)|il y a \\d+ jours?|in \\d+ (?:days?|weeks?)|' +
  '\\d+ days? (?:ago|from)|(?:dentro de|hace) \\d+ d[ií]as?';

const CUES: readonly RegExp[] = [
  /\d *(?:[+*/×÷^%]|(?<![\p{L}\d])x(?![\p{L}\d])) *\d/u,
  /\d *%/,
  /\d *- *\d/,
  new RegExp(`(?<![\\p{L}\\d])(?:${WORDS})(?![\\p{L}\\d])`, 'u'),
];

export function needsComputeTools(question: string): boolean {
  const text = question.toLowerCase();
  return CUES.some((cue) => cue.test(text));
}
