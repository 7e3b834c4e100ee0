export * from './create.ts';
export * from './figures.ts';
export * from './recall.ts';
