import { View } from 'react-native';

import { CONTENT_TAGS, type ContentTag } from '@/constants/content-notes';
import { GoalChip } from '@/ui/goal-chip';
import { Text } from '@/ui/text';
import { Font, themedStyles } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

interface SkipViewProps {
  blocked: ReadonlySet<ContentTag>;
  onToggle: (tag: ContentTag) => void;
}

/** Content that the plan leaves out. */
export function SkipView({ blocked, onToggle }: SkipViewProps) {
  const s = useStyles();
  const { contentTags, planPage } = useStrings();
  return (
    <View style={s.page}>
      <View style={s.chips}>
        {CONTENT_TAGS.map((tag) => (
          <GoalChip
            key={tag}
            label={contentTags[tag]}
            active={blocked.has(tag)}
            onPress={() => onToggle(tag)}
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
