import { type VolumeName } from '@/api/catalogue-sets';

/** A list of volumes to look over or to type, and where it comes from. */
export interface VolumeListRequest {
  source: 'photo' | 'ai' | 'manual';
  /** `split` makes a set of the book, `add` adds volumes to the set that it is. */
  mode: 'split' | 'add';
  initial: VolumeName[];
  /** How many volumes the set has, if that is known; `initial` may name fewer. */
  count?: number | null;
}
