// The texts of this part, a line for each area.

export * from './captures.ts';
export * from './evidence.ts';
export * from './merge.ts';
export * from './moves.ts';
export * from './near-notes.ts';
export * from './queue.ts';
export * from './reasons.ts';
export * from './tensions.ts';
