// What kind of source a text is: the kind decides how its notes are built.

/** In this order an answer is searched for them. */
export const SOURCE_TYPES = ['book', 'article', 'course', 'other'] as const;

export type SourceType = (typeof SOURCE_TYPES)[number];
