import { type VolumeName } from '@/api/catalogue-sets';

/** A list of volumes to look over, and who has written it. */
export interface VolumeListRequest {
  source: 'photo' | 'ai' | 'manual';
  /** Makes a set of the book, or adds to the set that it is. */
  mode: 'split' | 'add';
  initial: VolumeName[];
  /** How many there are, where only that is known. */
  count?: number | null;
}
