/*
 * Draws the head of a set's page: the cover beside the title, the author line and two badges. It
 * keeps no state and loads nothing, so what it shows changes with its props alone.
 */
import { View } from 'react-native';

import { CoverThumb } from '@/ui/cover-thumb';
import { Text } from '@/ui/text';
import { Font, Radius, themedStyles } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

import { commonAuthor, type SetFacts } from './load-set';

interface SetHeaderProps {
  facts: SetFacts;
  title: string;
  coverUrl: string | null;
}

export function SetHeader({ facts, title, coverUrl }: SetHeaderProps) {
  const s = useStyles();
  const { familySet: t } = useStrings();
  // Worked out from the entries, whereas the badge below counts the members. When there is no
  // author to name, the line is left out and the badges move up.
  const author = commonAuthor(facts.entries);
  return (
    <View style={s.header}>
      <CoverThumb uri={coverUrl} title={title} width={104} />
      <View style={s.texts}>
        <Text accessibilityRole="header" style={s.title}>
          {title}
        </Text>
        {author && <Text style={s.author}>{author}</Text>}
        <View style={s.badges}>
          <Text style={[s.badge, s.count]}>{t.joinMeta(facts.members.length)}</Text>
          <Text style={[s.badge, s.own]}>{t.ownBadge}</Text>
        </View>
      </View>
    </View>
  );
}

/**
 * Both badges share a border of 1, so they have the same height. The count badge paints border and
 * fill in one colour; the other shows its outline alone.
 */
const useStyles = themedStyles((c) => ({
  header: { flexDirection: 'row', gap: 16 },
  texts: { flex: 1, gap: 4 },
  title: { fontFamily: Font.bold, fontSize: 20, lineHeight: 27, color: c.ink },
  author: { fontFamily: Font.medium, fontSize: 13.5, lineHeight: 19, color: c.ink2 },
  badges: { flexDirection: 'row', flexWrap: 'wrap', gap: 6, marginTop: 6 },
  badge: {
    paddingVertical: 3,
    paddingHorizontal: 8,
    borderWidth: 1,
    borderRadius: Radius.chip / 2,
    overflow: 'hidden',
    fontFamily: Font.medium,
    fontSize: 11,
    lineHeight: 15,
    color: c.ink2,
  },
  count: { borderColor: c.chip, backgroundColor: c.chip },
  own: { borderColor: c.hairline },
}));
