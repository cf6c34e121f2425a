/*
 * Lists the picked books with their covers and a button to remove each one. It holds no state: a
 * press only reports the book's id, and the row goes when the parent passes a shorter list.
 */
import { Pressable, View } from 'react-native';

import { type PickedBook } from '@/store/plan-picks';
import { CoverThumb } from '@/ui/cover-thumb';
import { Text } from '@/ui/text';
import { Font, Radius, themedStyles } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

interface PicksViewProps {
  /**
   * Drawn in the order given. Each `book_id` must occur once, as it is the key of its row.
   */
  picks: PickedBook[];
  onRemove: (bookId: string) => void;
}

/** Books that somebody wants in the plan. */
export function PicksView({ picks, onRemove }: PicksViewProps) {
  const s = useStyles();
  const { planPage: t } = useStrings();
  // The accessibility label adds the book's title, because the visible text of the button is the
  // same in each row.
  return (
    <View style={s.page}>
      <Text style={s.text}>{t.picksDesc}</Text>
      <View style={s.rows}>
        {picks.map(({ book_id, title, cover_url }, no) => (
          <View key={book_id} style={[s.row, no > 0 && s.line]}>
            <CoverThumb uri={cover_url} title={title} width={36} radius={5} />
            <Text numberOfLines={1} style={s.title}>
              {title}
            </Text>
            <Pressable
              accessibilityRole="button"
              accessibilityLabel={`${t.removePick} ${title}`}
              hitSlop={10}
              onPress={() => onRemove(book_id)}
            >
              <Text style={s.remove}>{t.removePick}</Text>
            </Pressable>
          </View>
        ))}
      </View>
    </View>
  );
}

/**
 * `title` takes the free width, so a long title is cut to one line and the remove button keeps its
 * place at the edge.
 */
const useStyles = themedStyles((c) => ({
  page: { gap: 14 },
  text: { fontFamily: Font.regular, fontSize: 14, lineHeight: 21, color: c.ink2 },
  rows: { paddingHorizontal: 14, borderRadius: Radius.card, backgroundColor: c.surface },
  row: { flexDirection: 'row', alignItems: 'center', gap: 12, paddingVertical: 10 },
  line: { borderTopWidth: 1, borderTopColor: c.line },
  title: { flex: 1, fontFamily: Font.medium, fontSize: 15, lineHeight: 21, color: c.ink },
  remove: { fontFamily: Font.medium, fontSize: 14, lineHeight: 20, color: c.danger },
}));
