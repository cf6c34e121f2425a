import { type Reaction } from '@/store/reactions';
import { IconHeart, IconNeutralFace, IconSleep } from '@/ui/icons';
import { useColors } from '@/ui/theme';

/** The symbol of a feeling; an empty heart if nobody has said how the child liked the book. */
export function ReactionFace({ of, size = 19 }: { of: Reaction | null; size?: number }) {
  const c = useColors();
  if (of === 'loved') return <IconHeart size={size} color={c.danger} fill={c.danger} />;
  if (of === null) return <IconHeart size={size} color={c.ink3} />;
  const Face = of === 'neutral' ? IconNeutralFace : IconSleep;
  return <Face size={size} color={c.ink2} />;
}
