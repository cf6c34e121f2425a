/** What books train in a child. Of two equally strong abilities, the first in this list wins. */
export const ABILITY_KEYS = ['language', 'social', 'science', 'art', 'health', 'learning'] as const;
export type AbilityKey = (typeof ABILITY_KEYS)[number];

export const ABILITY_COLORS: Record<AbilityKey, string> = {
  language: '#4C9AFF',
  social: '#FF7A93',
  science: '#36B37E',
  art: '#F5A623',
  health: '#8D6E63',
  learning: '#9C6ADE',
};

export const ABILITY_MAX = 3;
