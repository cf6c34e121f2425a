import { isCN } from './edition';

/** For images made for sharing, which don't follow the app's light or dark scheme. */
export const SHARE_TONE = {
  brown: {
    bg: '#F5EADB',
    ink: '#513B1F',
    inkSoft: '#7C603C',
    accent: '#F58D05',
    onAccent: '#241B0E',
  },
  blue: {
    bg: '#DFE7F1',
    ink: '#21364F',
    inkSoft: '#3C587C',
    accent: '#3A5E8B',
    onAccent: '#FFFFFF',
  },
  green: {
    bg: '#E7EFE1',
    ink: '#354927',
    inkSoft: '#577740',
    accent: '#4C6838',
    onAccent: '#FFFFFF',
  },
};

export type ShareTone = typeof SHARE_TONE.brown;

export const SHARE_BRAND = {
  cream: isCN ? '#FBE5D1' : '#FDE4BF',
  creamInk: '#5C4A2E',
  creamInkSoft: '#6E5A3E',
  /** Cells of the reading calendar, from no reading to the most. */
  heat: ['rgba(245,234,219,0.1)', 'rgba(245,166,35,0.38)', 'rgba(245,166,35,0.68)', '#F5A623'],
  /** Book blocks that stand in for covers. */
  blockTones: [
    '#7A9A6B',
    '#4F8A5B',
    '#3F6FA8',
    '#C25B3F',
    '#2F3E66',
    '#C9893A',
    '#8A6E9E',
    '#B9763E',
    '#5E8C7A',
    '#7E5A3A',
    '#D07A9C',
    '#6F7C4B',
    '#A0533F',
    '#5B8F6A',
    '#D9A33A',
  ],
};

/** A book keeps its block colour in every image. */
export function blockTone(id: string): string {
  let hash = 0;
  for (let at = 0; at < id.length; at++) hash = (Math.imul(hash, 31) + id.charCodeAt(at)) >>> 0;
  return SHARE_BRAND.blockTones[hash % SHARE_BRAND.blockTones.length];
}

/** The picture shown while the app starts. Where `bg` is null, it has the pages' background. */
export const SPLASH: { bg: string | null; size: number } = isCN
  ? { bg: '#FBE5D1', size: 192 }
  : { bg: null, size: 160 };
