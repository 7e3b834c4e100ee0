// The texts of this part, a line for each area.

export * from './aids.ts';
export * from './models.ts';
export * from './partners.ts';
