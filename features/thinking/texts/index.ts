// The texts of this part, a line for each area.

export * from './aids.ts';
export * from './council.ts';
export * from './models.ts';
export * from './panel.ts';
export * from './partner.ts';
export * from './partners.ts';
export * from './prompt.ts';
export * from './synthesis.ts';
