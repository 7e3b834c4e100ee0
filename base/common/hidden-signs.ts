// Signs that nobody sees in a text.

/** Line breaks, direction marks and invisible signs: with them a text can pose as another. */
export const HIDDEN_SIGNS =
  /[\u0000-\u001f\u007f-\u009f\u00ad\u061c\u200b-\u200f\u2028-\u202e\u2060-\u2064\u2066-\u2069\ufeff]/g;
