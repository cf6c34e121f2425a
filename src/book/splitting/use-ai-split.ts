import { useFocusEffect } from 'expo-router';
import { useCallback, useEffect, useState } from 'react';

import {
  aiSplitProposal,
  registerAiSplitOpener,
  type SplitProposal,
  type SplitState,
  subscribeAiSplit,
} from '@/editing/volumes/ai-split';
import { useHandler } from '@/lib/use-handler';

import { type BookPage } from '../page/book-page';
import { splitMode } from './split-asks';
import { type VolumeListRequest } from './volume-list-request';

const toRequest = (page: BookPage, found: SplitProposal): VolumeListRequest => ({
  source: 'ai',
  mode: splitMode(page),
  initial: found.volumes,
  count: found.count,
});

/** The list that a search has found, and nobody has looked over yet. */
export function aiRequest(page: BookPage): VolumeListRequest | null {
  const found = aiSplitProposal(page.id);
  return found && toRequest(page, found);
}

/** Takes what a search for the volumes finds while the page is in front. */
export function useAiSplit(page: BookPage): SplitState {
  const { id, sheets } = page;
  const [state, setState] = useState<SplitState>({ busy: false, proposal: null });
  useEffect(() => subscribeAiSplit(id, setState), [id]);
  const open = useHandler(
    (found: SplitProposal) => void sheets.open('volumeList', toRequest(page, found)),
  );
  useFocusEffect(useCallback(() => registerAiSplitOpener(id, open), [id, open]));
  return state;
}
