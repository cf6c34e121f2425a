export type Scheme = 'light' | 'dark';

export const LIGHT = {
  ground: '#F8F4EC',
  surface: '#FFFFFF',
  surfaceAlt: '#FCF9F1',
  softCard: '#EFEBE4',
  ink: '#241B0E',
  ink2: '#5C5344',
  ink3: '#7B7263',
  ink4: '#7E7565',
  accent: '#F5A623',
  accent3: '#F7D296',
  onAccent: '#241B0E',
  /** Accent-coloured text and icons on ordinary ground. */
  accentText: '#A15A00',
  tint: '#FDEBCE',
  tintInk: '#8A4A05',
  track: '#EAE3D4',
  trackDim: '#E8E1D2',
  blade: '#241B0E',
  bladeLight: '#E3DAC6',
  line: 'rgba(36,27,14,0.08)',
  danger: '#C0341A',
  coverPlaceholder: '#E6DFD1',
  immersive: '#241B0E',
  feature: '#241B0E',
  featureRim: 'transparent',
  /** The capsule's usual colour, which is light in the dark scheme, and the colours on it. */
  chrome: '#241B0E',
  onChrome: '#FFFFFF',
  onChromeRgb: '255,255,255',
  chromeAccent: '#F5A623',
  rim: 'transparent',
  onInk: '#FFFFFF',
  onDanger: '#FFFFFF',
  scanLine: '#FFC94A',
  /** Charts: strongest, middle and weakest level. */
  ability3: '#E08700',
  ability2: '#F5A623',
  ability1: '#FBD9A2',
  ageSolo: '#E3AE5C',
  barDim: '#F8DFB6',
  /** Frames of inputs, drag handles, swatches. */
  hairline: '#DCD4C4',
  switchOff: '#A89C83',
  /** Small text, which is still easy to read on tinted ground. */
  inkMid: '#6E6455',
  inkSoft: '#8A8171',
  inkFaint: '#9A8F7C',
  chevron: '#A69C8B',
  dotOff: '#B8AD99',
  iconOff: '#D8CFBC',
  chip: '#EBE4D6',
  chipSoft: '#F1EADC',
  tintSoft: '#FDF7EA',
  scrim: 'rgba(36,27,14,0.42)',
  sheet: '#F8F4EC',
  shadow: '#241B0E',
  washRgb: '36,27,14',
  dangerTint: 'rgba(192,52,26,0.06)',
  dangerLine: 'rgba(192,52,26,0.28)',
  success: '#3E6B35',
  successTint: 'rgba(62,107,53,0.1)',
};

export type Palette = typeof LIGHT;

export const DARK: Palette = {
  ground: '#0F0B07',
  surface: '#2E261B',
  surfaceAlt: '#282117',
  softCard: '#241D14',
  ink: '#ECE4D5',
  ink2: '#CDC3B1',
  ink3: '#A89D8F',
  ink4: '#A89D8F',
  accent: '#F5A623',
  accent3: '#8A6428',
  onAccent: '#241B0E',
  accentText: '#F5A623',
  tint: '#4A361A',
  tintInk: '#F7C873',
  track: '#443A2C',
  trackDim: '#3D3427',
  blade: '#D3CCBE',
  bladeLight: '#3D3427',
  line: 'rgba(255,240,220,0.10)',
  danger: '#FF7A5C',
  coverPlaceholder: '#45392A',
  immersive: '#15100A',
  feature: '#3A2F21',
  featureRim: 'rgba(245,166,35,0.40)',
  chrome: '#E9E1D2',
  onChrome: '#241B0E',
  onChromeRgb: '36,27,14',
  chromeAccent: '#A15A00',
  rim: 'rgba(255,240,220,0.10)',
  onInk: '#241B0E',
  onDanger: '#241B0E',
  scanLine: '#FFC94A',
  ability3: '#FFB23F',
  ability2: '#C9851C',
  ability1: '#8A6428',
  ageSolo: '#B37A22',
  barDim: '#7A5A26',
  hairline: '#4E4334',
  switchOff: '#7E7262',
  inkMid: '#B5AA99',
  inkSoft: '#9C917F',
  inkFaint: '#8C8171',
  chevron: '#7A6F60',
  dotOff: '#6A5F50',
  iconOff: '#5A4F40',
  chip: '#3D3427',
  chipSoft: '#383023',
  tintSoft: '#35291A',
  scrim: 'rgba(0,0,0,0.6)',
  sheet: '#18130D',
  shadow: '#000000',
  washRgb: '255,240,220',
  dangerTint: 'rgba(255,122,92,0.12)',
  dangerLine: 'rgba(255,122,92,0.4)',
  success: '#8BC37E',
  successTint: 'rgba(139,195,126,0.14)',
};

export const paletteFor = (scheme: Scheme): Palette => (scheme === 'dark' ? DARK : LIGHT);

export const wash = (palette: Palette, alpha: number) => `rgba(${palette.washRgb},${alpha})`;
export const chromeWash = (palette: Palette, alpha: number) =>
  `rgba(${palette.onChromeRgb},${alpha})`;
export const whiteA = (alpha: number) => `rgba(255,255,255,${alpha})`;
export const blackA = (alpha: number) => `rgba(0,0,0,${alpha})`;

export function hexA(hex: string, alpha: number): string {
  const value = parseInt(hex.slice(1, 7), 16);
  return `rgba(${(value >> 16) & 255},${(value >> 8) & 255},${value & 255},${alpha})`;
}

/** On photos, dark panels and accent fills, in both schemes. */
export const WHITE = '#FFFFFF';

/** What stands on a dark sheet, in both schemes. */
export const ON_DARK = {
  ink: WHITE,
  ink2: whiteA(0.72),
  ink3: whiteA(0.56),
  fill: whiteA(0.1),
  pressed: whiteA(0.2),
  line: whiteA(0.22),
};

/** Behind photos while they are viewed or cut. */
export const PHOTO_BG = '#150F08';

export const SPOT_COLORS = [
  '#F5A623',
  '#2F80ED',
  '#27AE60',
  '#EB5757',
  '#9B51E0',
  '#00A3BF',
  '#C9A100',
  '#E84393',
];

/** The marker colour of the nth spot on a shelf photo, counted from 1. */
export const spotColor = (n: number): string => SPOT_COLORS[(((n - 1) % 8) + 8) % 8];
