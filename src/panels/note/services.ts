// What the note panes use of the desktop application alone. The published site, where notes are only
// read, is built with `services-readonly.ts` in its place.

export const services = {
  registry: {
    writeHistory: async (): Promise<void> => {},
  },
};
