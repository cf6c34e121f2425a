/*
 * Draws a row's leading icon in one fixed size, with the colour telling whether the row has
 * something to show.
 */
import { type ComponentType } from 'react';

import { type IconProps } from '@/ui/icons';
import { MIcon } from '@/ui/symbols';
import { useColors } from '@/ui/theme';

interface RowIconProps {
  of: ComponentType<IconProps>;
  /** Colours the icon, because the row has something to show. */
  lit?: boolean;
}

/**
 * The prop is renamed to Icon because JSX treats a lowercase tag as a built-in element.
 */
export function RowIcon({ of: Icon, lit = false }: RowIconProps) {
  const c = useColors();
  return <Icon size={19} color={lit ? c.accentText : c.ink3} />;
}

export const IconBooks = ({ size, color }: IconProps) => (
  <MIcon name="libraryBooks" size={size} color={color} />
);
