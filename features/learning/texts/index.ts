// The texts of this part, a line for each area.

export * from './day.ts';
export * from './quiz.ts';
export * from './recall.ts';
export * from './reviews.ts';
export * from './ritual-cards.ts';
export * from './ritual-profile.ts';
