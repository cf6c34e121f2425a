import { useFocusEffect } from 'expo-router';
import { useCallback } from 'react';

import { useHandler } from '@/lib/use-handler';

import { registerAiSplitOpener, type SplitProposal } from '../page/ai-split';
import { type BookPage, openLate } from '../page/book-page';
import { type VolumeListRequest } from '../page/volume-list-request';
import { splitMode } from './split-asks';

const toRequest = (page: BookPage, found: SplitProposal): VolumeListRequest => ({
  source: 'ai',
  mode: splitMode(page),
  initial: found.volumes,
  count: found.count,
});

/** The list that a search has found and that nobody has looked over yet. */
export const aiRequest = (page: BookPage): VolumeListRequest | null =>
  page.aiSplit.proposal && toRequest(page, page.aiSplit.proposal);

/** Opens the list that a search for the volumes finds while the page is in front. */
export function useAiSplitOpener(page: BookPage): void {
  const { id, sheets, run } = page;
  const open = useHandler((found: SplitProposal) =>
    run(openLate(() => sheets.open('volumeList', toRequest(page, found)))),
  );
  useFocusEffect(useCallback(() => registerAiSplitOpener(id, open), [id, open]));
}
