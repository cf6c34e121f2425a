/*
 * Draws the two pickers that make up an answer: a row of feelings and a wrapping set of reason
 * chips. Both are controlled, so a tap only calls back and the look follows from the chosen value
 * that the owner passes in next. They differ in what they report: ReactionOptions passes on the
 * tapped feeling and leaves its meaning to the owner, while ReasonChips works out the whole new
 * list itself.
 */
import { type ReactElement } from 'react';
import { Pressable, View } from 'react-native';

import { asChosen } from '@/platform/as-chosen';
import { toggled } from '@/lib/toggled';
import { type Reaction, REACTIONS } from '@/store/reactions';
import { type UiStrings } from '@/strings';
import { IconHeart, IconNeutralFace, IconSleep } from '@/ui/icons';
import { Text } from '@/ui/text';
import { ChipHeight, Font, Radius, themedStyles, useColors } from '@/ui/theme';

import { reactionLabel, reasonTagLabel } from './texts';

interface AskedProps {
  t: UiStrings;
  /** Whether the child itself is asked. Its texts differ from those for parents. */
  isChild: boolean;
}

interface ReactionOptionsProps extends AskedProps {
  /**
   * With null no option is dimmed; as soon as one is chosen, the others fade.
   */
  chosen: Reaction | null;
  /** Also called for the one that is chosen already. */
  onPress: (reaction: Reaction) => void;
}

/** The three feelings about a book, side by side. */
export function ReactionOptions({ t, isChild, chosen, onPress }: ReactionOptionsProps) {
  const s = useStyles();
  const c = useColors();
  // Built on each render because the heart depends on the choice: it is filled only while 'loved'
  // is chosen. The Record type demands an icon for each Reaction.
  const icons: Record<Reaction, ReactElement> = {
    loved: (
      <IconHeart size={30} color={c.danger} fill={chosen === 'loved' ? c.danger : undefined} />
    ),
    neutral: <IconNeutralFace size={30} color={c.ink2} />,
    not_interested: <IconSleep size={30} color={c.ink2} />,
  };
  return (
    <View style={s.options}>
      {REACTIONS.map((reaction) => {
        const selected = reaction === chosen;
        return (
          <Pressable
            key={reaction}
            accessibilityRole="button"
            {...asChosen(selected)}
            onPress={() => onPress(reaction)}
            style={[s.option, selected && s.selected, !!chosen && !selected && s.dimmed]}
          >
            {icons[reaction]}
            <Text numberOfLines={2} style={s.label}>
              {reactionLabel(t, reaction, isChild)}
            </Text>
          </Pressable>
        );
      })}
    </View>
  );
}

interface ReasonChipsProps extends AskedProps {
  /**
   * The keys on offer, in the order in which the chips are drawn.
   */
  tags: string[];
  chosen: string[];
  /** Gets the chosen ones, in the order in which they were tapped. */
  onChange: (chosen: string[]) => void;
}

export function ReasonChips({ t, isChild, tags, chosen, onChange }: ReasonChipsProps) {
  const s = useStyles();
  return (
    <View style={s.chips}>
      {tags.map((tag) => {
        // The chosen list keeps the order of the taps, so it is searched for the key instead of
        // being compared by position.
        const selected = chosen.includes(tag);
        // The touch area reaches 4 points beyond each chip. With the gap of 8 between chips,
        // neighbouring areas meet (4 + 4) but don't overlap.
        return (
          <Pressable
            key={tag}
            accessibilityRole="button"
            {...asChosen(selected)}
            hitSlop={4}
            onPress={() => onChange([...toggled(chosen, tag)])}
            style={[s.chip, selected && s.chosenChip]}
          >
            <Text style={[s.chipLabel, selected && s.chosenLabel]}>
              {reasonTagLabel(t, tag, isChild)}
            </Text>
          </Pressable>
        );
      })}
    </View>
  );
}

/**
 * An option has a transparent border of 1.5 from the start, so that choosing it changes only
 * colours and the row doesn't shift. With flex 1 the options share the width equally, however long
 * their labels are.
 */
const useStyles = themedStyles((c) => ({
  options: { flexDirection: 'row', gap: 10 },
  option: {
    flex: 1,
    alignItems: 'center',
    gap: 8,
    paddingVertical: 16,
    paddingHorizontal: 4,
    borderRadius: Radius.inner,
    borderWidth: 1.5,
    borderColor: 'transparent',
    backgroundColor: c.softCard,
  },
  selected: { borderColor: c.accent, backgroundColor: c.tint },
  dimmed: { opacity: 0.55 },
  label: {
    fontFamily: Font.semibold,
    fontSize: 13,
    lineHeight: 17,
    color: c.ink,
    textAlign: 'center',
  },
  chips: { flexDirection: 'row', flexWrap: 'wrap', gap: 8 },
  chip: {
    minHeight: ChipHeight,
    paddingHorizontal: 13,
    justifyContent: 'center',
    borderRadius: Radius.pill,
    backgroundColor: c.softCard,
  },
  chosenChip: { backgroundColor: c.accent },
  chipLabel: { fontFamily: Font.medium, fontSize: 13, lineHeight: 17, color: c.ink2 },
  chosenLabel: { fontFamily: Font.semibold, color: c.onAccent },
}));
