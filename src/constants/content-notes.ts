/** Kinds of content that parents may want to know about before they read a book to a child. */
export const CONTENT_TAGS = [
  'scary',
  'violence',
  'death_loss',
  'sexual_romance',
  'language',
  'hard_reality',
  'risky_behavior',
  'values',
  'accuracy',
] as const;
export type ContentTag = (typeof CONTENT_TAGS)[number];

export const CONTENT_HOWS = ['illustrated', 'text_only'] as const;
export type ContentHow = (typeof CONTENT_HOWS)[number];

export const CONTENT_SCOPES = ['single_scene', 'recurring'] as const;
export type ContentScope = (typeof CONTENT_SCOPES)[number];

export const isContentTag = (value: unknown): value is ContentTag =>
  (CONTENT_TAGS as readonly unknown[]).includes(value);
