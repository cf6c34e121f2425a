import Svg, { Path } from 'react-native-svg';

import { MS } from './glyph-paths';
import { currentColors } from './theme';

export { MS } from './glyph-paths';

export type GlyphName = keyof typeof MS;

/** Draws any path of the 960-unit grid, for callers that hold glyphs rather than names. */
export const MSymbol = ({ d, size, color }: { d: string; size: number; color: string }) => (
  <Svg aria-hidden width={size} height={size} viewBox="0 -960 960 960">
    <Path d={d} fill={color} />
  </Svg>
);

interface MIconProps {
  name: GlyphName;
  size?: number;
  /** Pass one from `useColors`: the default ignores a `ForcedScheme` around the icon. */
  color?: string;
  filled?: boolean;
}

export function MIcon({ name, size = 20, color = currentColors().ink, filled }: MIconProps) {
  const glyph: { outline: string; fill?: string } = MS[name];
  return <MSymbol d={(filled && glyph.fill) || glyph.outline} size={size} color={color} />;
}
