/*
 * Draws a controlled card: it keeps no answer of its own, but reports each tap through onChange as
 * a complete ChildFeeling, which the owner has to pass back as props before the card shows it.
 * Without a feeling only the options are drawn; with one, CHILD_TAG_SETS decides which reasons
 * appear below.
 */
import { View } from 'react-native';

import { type Reaction } from '@/store/reactions';
import { Text } from '@/ui/text';
import { Font, themedStyles } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

import { ReactionOptions, ReasonChips } from './choices';
import { CHILD_TAG_SETS } from './texts';

export interface ChildFeeling {
  /**
   * Null while nothing is chosen, and again after the chosen feeling is tapped a second time,
   * which also empties the tags.
   */
  reaction: Reaction | null;
  /**
   * Keys such as 'story', not the texts on screen: ReasonChips looks up their labels.
   */
  tags: string[];
}

interface ChildFeelCardProps extends ChildFeeling {
  onChange: (feeling: ChildFeeling) => void;
}

/** Asks a child about the book that it has just finished. */
export function ChildFeelCard({ reaction, tags, onChange }: ChildFeelCardProps) {
  const s = useStyles();
  const t = useStrings();
  return (
    <View style={s.card}>
      <Text style={s.question}>{t.reaction.askLikeChild}</Text>
      <ReactionOptions
        t={t}
        isChild
        chosen={reaction}
        // Each feeling has reasons of its own, so the chosen ones are dropped.
        onPress={(next) => onChange({ reaction: next === reaction ? null : next, tags: [] })}
      />
      {reaction && (
        <>
          <Text style={s.why}>{t.reaction.whyChild}</Text>
          <ReasonChips
            t={t}
            isChild
            tags={CHILD_TAG_SETS[reaction]}
            chosen={tags}
            onChange={(chosen) => onChange({ reaction, tags: chosen })}
          />
        </>
      )}
    </View>
  );
}

const useStyles = themedStyles((c) => ({
  card: { gap: 12 },
  question: { fontFamily: Font.semibold, fontSize: 16, lineHeight: 22, color: c.ink },
  why: { fontFamily: Font.regular, fontSize: 13, lineHeight: 18, color: c.ink3 },
}));
