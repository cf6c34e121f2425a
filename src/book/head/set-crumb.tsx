/*
 * Shows a link to the set that the book belongs to, with the volume's number, and below it links
 * to further sets. One set is picked for the main line; the remaining ones are gathered so that
 * this set doesn't appear twice. Without a set for the main line, nothing is drawn, not even the
 * further ones.
 */
import { Pressable, View } from 'react-native';

import { MIcon } from '@/ui/symbols';
import { Text } from '@/ui/text';
import { Font, themedStyles, useColors } from '@/ui/theme';

import { type BookPage, useBookPage } from '../page/book-page';
import { openBook } from '../page/open-book';

interface SetPlace {
  id: string;
  title: string;
  no: number | null;
}

/**
 * The set to show: the one in which the family has filed the book, otherwise the one that it is a
 * volume of.
 */
function setOf({ shelfSetRef, memberNo, book, parent }: BookPage): SetPlace | null {
  // The number comes from the same source as the set: `memberNo` for the family's own set,
  // `volume_no` for the parent. The two may differ.
  if (shelfSetRef) return { ...shelfSetRef, no: memberNo };
  if (book.kind !== 'volume' || !parent) return null;
  return { id: parent.id, title: parent.title, no: book.volume_no };
}

/** Which volume of which set this is, and where else it belongs. */
export function SetCrumb() {
  const page = useBookPage();
  const { book, parent, shelfSetRef, setRefs, t } = page;
  const s = useStyles();
  const c = useColors();
  const set = setOf(page);
  if (!set) return null;
  // The translated text is cut right after the title. If it read "Foxes, no. 3" for the title
  // "Foxes", the tail would be ", no. 3". Anything that a translation puts before the title isn't
  // shown.
  const text = t.setBreadcrumb(set.title, set.no);
  // A long title is cut short, but the number behind it always shows.
  const tail = text.slice(text.indexOf(set.title) + set.title.length);
  // The parent is a further place only when the family's set has taken the main line. For a volume
  // of B that is filed in A, with `setRefs` A and C, the main line shows A and the others are B
  // and C.
  const home = shelfSetRef && book.kind === 'volume' ? parent : null;
  const others = [home, ...setRefs].filter((other) => !!other && other.id !== set.id);
  return (
    <View style={s.crumbs}>
      <Pressable
        accessibilityRole="link"
        hitSlop={8}
        onPress={() => openBook(set.id)}
        style={s.crumb}
      >
        <MIcon name="libraryBooks" size={16} color={c.accentText} />
        <Text numberOfLines={1} style={s.title}>
          {set.title}
        </Text>
        {!!tail && <Text style={[s.title, s.tail]}>{tail}</Text>}
        <MIcon name="chevronRight" size={16} color={c.chevron} />
      </Pressable>
      {others.length > 0 && (
        <Text style={s.also}>
          {`${t.bookHome.alsoInLead} `}
          {others.map((other, at) => (
            <Text key={other!.id}>
              {at > 0 && t.common.listSep}
              <Text accessibilityRole="link" style={s.link} onPress={() => openBook(other!.id)}>
                {other!.title}
              </Text>
            </Text>
          ))}
        </Text>
      )}
    </View>
  );
}

/**
 * `tail` follows `title` in the style array, so its `flexShrink: 0` wins and the title alone gives
 * way when space is short.
 */
const useStyles = themedStyles((c) => ({
  crumbs: { gap: 4 },
  crumb: { flexDirection: 'row', alignItems: 'center' },
  title: {
    flexShrink: 1,
    marginLeft: 4,
    fontFamily: Font.medium,
    fontSize: 13,
    lineHeight: 18,
    color: c.accentText,
  },
  tail: { flexShrink: 0 },
  also: { fontFamily: Font.regular, fontSize: 12, lineHeight: 18, color: c.ink3 },
  link: { fontFamily: Font.medium, color: c.ink2 },
}));
