/*
 * Lays out a coloured tile, with a table icon above the file's ending, beside a title and a
 * smaller line. It only displays the texts it is given.
 */
import { View } from 'react-native';

import { MIcon } from '../symbols';
import { Text } from '../text';
import { Font, themedStyles, useColors } from '../theme';

interface FileHeroProps {
  /** The file's ending, which stands on the tile. */
  kind: string;
  title: string;
  sub: string;
}

/** What a page about a spreadsheet begins with. */
export function FileHero({ kind, title, sub }: FileHeroProps) {
  const s = useStyles();
  // The icon takes its colour as a property, so the palette is needed here besides the styles.
  const c = useColors();
  return (
    <View style={s.hero}>
      <View style={s.tile}>
        <MIcon name="table" size={26} color={c.tintInk} />
        <Text style={s.kind}>{kind}</Text>
      </View>
      <View style={s.texts}>
        <Text style={s.title}>{title}</Text>
        <Text style={s.sub}>{sub}</Text>
      </View>
    </View>
  );
}

/**
 * The tile keeps its fixed width while `texts` takes the rest of the row, so a long title wraps
 * beside the tile.
 */
const useStyles = themedStyles((c) => ({
  hero: { flexDirection: 'row', alignItems: 'center', gap: 14, paddingBottom: 4 },
  tile: {
    width: 58,
    height: 70,
    alignItems: 'center',
    justifyContent: 'center',
    gap: 3,
    borderRadius: 12,
    backgroundColor: c.tint,
  },
  kind: { fontFamily: Font.bold, fontSize: 11, lineHeight: 14, color: c.tintInk },
  texts: { flex: 1, gap: 4 },
  title: { fontFamily: Font.semibold, fontSize: 16, lineHeight: 22, color: c.ink },
  sub: { fontFamily: Font.regular, fontSize: 13, lineHeight: 19, color: c.ink3 },
}));
