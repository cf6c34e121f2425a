import { type Reaction } from '@/store/reactions';
import { type UiStrings } from '@/strings';

/** The reasons that a child can choose from for each feeling. */
export const CHILD_TAG_SETS: Record<Reaction, string[]> = {
  loved: ['story', 'art', 'reread', 'learned'],
  neutral: ['hard', 'long', 'boring', 'learned'],
  not_interested: ['hard', 'boring', 'scary', 'long'],
};

export function reactionLabel({ reaction: t }: UiStrings, reaction: string, child: boolean) {
  if (reaction === 'loved') return t.loved;
  if (reaction === 'neutral') return t.neutral;
  return child ? t.notLikeChild : t.notInterested;
}

/** The label of a reason. Children and parents choose from different lists: both are searched. */
export function reasonTagLabel(t: UiStrings, tag: string, child: boolean): string | null {
  const tables: Record<string, string>[] = [t.reactionTags, t.reactionTagsChild];
  if (child) tables.reverse();
  return tables.find((table) => Object.hasOwn(table, tag))?.[tag] ?? null;
}
