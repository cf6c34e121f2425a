import { type Reaction } from '@/store/reactions';
import { type UiStrings } from '@/strings';

/** Why a child may feel so, as the child is asked. */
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

/** Tags come from other phones too, whose wording may be the other one. */
export function reasonTagLabel(t: UiStrings, tag: string, child: boolean): string | null {
  const tables: Record<string, string>[] = [t.reactionTags, t.reactionTagsChild];
  if (child) tables.reverse();
  return tables.find((table) => Object.hasOwn(table, tag))?.[tag] ?? null;
}
