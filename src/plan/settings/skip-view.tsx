/*
 * Shows a chip for each content tag and turns a press into a stored preference. The chips hold no
 * state of their own: `blocked` decides which are active, and a press hands `save` both the
 * changed set and the write that stores it under the child id which `save` supplies.
 */
import { View } from 'react-native';

import { CONTENT_TAGS, type ContentTag } from '@/constants/content-notes';
import { toggled } from '@/lib/toggled';
import { GoalChip } from '@/ui/goal-chip';
import { Text } from '@/ui/text';
import { Font, themedStyles } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

import { setContentPref } from '../content/content-prefs';
import { type PlanState } from '../facts/use-plan';

interface SkipViewProps {
  blocked: ReadonlySet<ContentTag>;
  save: PlanState['save'];
}

/** Content that the plan leaves out. */
export function SkipView({ blocked, save }: SkipViewProps) {
  const s = useStyles();
  const { contentTags, planPage } = useStrings();
  const toggle = (tag: ContentTag) => {
    // Taking a block off stores 'notify' rather than removing the preference. The level is read
    // from the same `blocked` as the toggled set.
    const level = blocked.has(tag) ? 'notify' : 'block';
    save({ blocked: toggled(blocked, tag) }, (childId) => setContentPref(tag, level, childId));
  };
  return (
    <View style={s.page}>
      <View style={s.chips}>
        {CONTENT_TAGS.map((tag) => (
          <GoalChip
            key={tag}
            label={contentTags[tag]}
            active={blocked.has(tag)}
            onPress={() => toggle(tag)}
          />
        ))}
      </View>
      <Text style={s.caption}>{planPage.skipCaption}</Text>
    </View>
  );
}

const useStyles = themedStyles((c) => ({
  page: { gap: 16 },
  chips: { flexDirection: 'row', flexWrap: 'wrap', gap: 8 },
  caption: { fontFamily: Font.regular, fontSize: 12.5, lineHeight: 19, color: c.ink3 },
}));
