/** The keys that evaluations speak in; the app has the labels. */
export type AbilityKey = 'language' | 'social' | 'science' | 'art' | 'health' | 'learning';

export type ContentTag =
  | 'scary'
  | 'violence'
  | 'death_loss'
  | 'sexual_romance'
  | 'language'
  | 'hard_reality'
  | 'risky_behavior'
  | 'values'
  | 'accuracy';

export type GenreKey =
  | 'growth'
  | 'school'
  | 'fantasy'
  | 'scifi'
  | 'mystery'
  | 'adventure'
  | 'humor'
  | 'animal'
  | 'myth_folk'
  | 'poetry'
  | 'comics'
  | 'science'
  | 'concept'
  | 'history'
  | 'biography'
  | 'society'
  | 'arts';
