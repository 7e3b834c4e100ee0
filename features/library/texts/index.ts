// The texts of this part, a line for each area.

export * from './audio.ts';
export * from './form.ts';
export * from './library.ts';
export * from './panel.ts';
