/*
 * Lays out the drawn icons, the capsule glyphs and the symbol font in a grid with a name under
 * each. The lists come from the modules and tables that define them, so a new icon shows up by
 * itself. Both sections fill the same Cells and Cell frame and differ only in what they draw
 * inside.
 */
import { type ReactNode } from 'react';
import { View } from 'react-native';

import { CAPSULE_GLYPHS, CapsuleGlyph } from '../capsule';
import * as icons from '../icons';
import { type GlyphName, MIcon, MS } from '../symbols';
import { Text } from '../text';
import { Font, Space, themedStyles, useColors } from '../theme';

const Cells = ({ children }: { children: ReactNode }) => (
  <View style={useStyles().cells}>{children}</View>
);

function Cell({ name, children }: { name: string; children: ReactNode }) {
  const s = useStyles();
  return (
    <View style={s.cell}>
      <View style={s.drawings}>{children}</View>
      <Text style={s.name} numberOfLines={1}>
        {name}
      </Text>
    </View>
  );
}

/**
 * Object.entries walks the whole icons module, so each of its exports has to be a component that
 * takes size and color. IconWeChat gets no colour and falls back on its own; its caption reads
 * "WeChat" once "Icon" is removed.
 */
export function IconSection() {
  const c = useColors();
  return (
    <Cells>
      {Object.entries(icons).map(([name, Icon]) => (
        <Cell key={name} name={name.replace('Icon', '')}>
          <Icon size={24} color={name === 'IconWeChat' ? undefined : c.ink} />
        </Cell>
      ))}
      {CAPSULE_GLYPHS.map((name) => (
        <Cell key={name} name={name}>
          <CapsuleGlyph name={name} color={c.accentText} />
        </Cell>
      ))}
    </Cells>
  );
}

/**
 * A glyph whose MS entry has a fill key is drawn a second time, filled, beside the plain one. The
 * cast is needed because Object.keys is typed as returning plain strings.
 */
export function GlyphSection() {
  const c = useColors();
  return (
    <Cells>
      {(Object.keys(MS) as GlyphName[]).map((name) => (
        <Cell key={name} name={name}>
          <MIcon name={name} size={24} color={c.ink} />
          {'fill' in MS[name] && <MIcon name={name} size={24} color={c.accentText} filled />}
        </Cell>
      ))}
    </Cells>
  );
}

/**
 * At 20% each, five cells fill a row exactly. Only rowGap is set, since a gap between columns
 * would push the fifth cell onto the next line.
 */
const useStyles = themedStyles((c) => ({
  cells: { flexDirection: 'row', flexWrap: 'wrap', padding: Space.page, rowGap: 14 },
  cell: { width: '20%', alignItems: 'center', gap: 4 },
  drawings: { flexDirection: 'row', gap: 4 },
  name: { fontFamily: Font.regular, fontSize: 10, color: c.ink3 },
}));
