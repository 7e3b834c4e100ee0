// The texts of this part, a line for each area.

export * from './quiz.ts';
export * from './reviews.ts';
