import { useLocalSearchParams, useNavigation } from 'expo-router';
import { useEffect, useRef, useState } from 'react';

import { recallCatalogProposal } from '@/jobs/volume-proposals';
import { useHandler } from '@/lib/use-handler';
import { celebrateFinishedBook, checkCelebration } from '@/milestones/celebrate';

import { type BookPage, openLate } from '../page/book-page';
import { type BookParams } from '../page/params';
import { PAGE_COMES_MS } from '../page/sheets';
import { askForRest } from '../readings/log-actions';
import { photoRequest } from '../splitting/proposal-rows';
import { askHowToSplit } from '../splitting/split-asks';
import { aiRequest } from '../splitting/use-ai-split';

/** Requests to carry out once. They leave the address, or a reload would repeat them. */
const ONCE = [
  'justLogged',
  'noted',
  'poster',
  'fillLog',
  'nameIt',
  'report',
  'listing',
  'setIsbn',
  'shootBox',
] as const satisfies (keyof BookParams)[];

/** The requests in the page's address, which loses those in `ONCE` as soon as they are read. */
export function useBookParams(): BookParams {
  const given = useLocalSearchParams<BookParams>();
  const navigation = useNavigation();
  const [params, setParams] = useState<BookParams>({});
  const named = Object.entries(given).filter(([, value]) => value);
  const isNextReading = !!given.justLogged && given.justLogged !== params.justLogged;
  const known = isNextReading ? { ...params, noted: undefined, poster: undefined } : params;
  const asked = { ...known, ...Object.fromEntries(named) };
  // The router makes a new object each time the page is drawn, so the contents are compared.
  if (JSON.stringify(asked) !== JSON.stringify(params)) setParams(asked);

  const toTake = ONCE.filter((name) => given[name]).join();
  useEffect(() => {
    if (!toTake) return;
    const names = toTake.split(',').map((name) => [name, undefined]);
    // In a browser, the address changes only once the first page is there, so this waits a moment.
    const timer = setTimeout(() => navigation.setParams(Object.fromEntries(names) as never));
    return () => clearTimeout(timer);
  }, [toTake, navigation]);
  return params;
}

/** Acts once, as soon as it is due and the page has come to rest. */
function useOnce({ run }: BookPage, isDue: boolean, act: () => void): void {
  const isDone = useRef(false);
  const open = useHandler(() => run(openLate(act)));
  useEffect(() => {
    if (!isDue || isDone.current) return;
    const timer = setTimeout(() => {
      isDone.current = true;
      open();
    }, PAGE_COMES_MS);
    return () => clearTimeout(timer);
  }, [isDue, open]);
}

/** What to open when a scan or a notice has led here to sort out which book an ISBN belongs to. */
function splitRequest(page: BookPage): (() => void) | null {
  const { params, isbnSingle, scannedSingle, sheets, run } = page;
  const { setIsbn, shootBox } = params;
  if (!isbnSingle && !(scannedSingle && setIsbn === '1')) return null;
  if (setIsbn === '1') return () => sheets.open('setIsbn');
  if (setIsbn === 'volume') return () => sheets.open('isbnToVolume');
  if (setIsbn === 'split') return () => run(askHowToSplit);
  return shootBox === '1' ? () => sheets.open('shots', { purpose: 'catalog', box: true }) : null;
}

const recallList = ({ id, book }: BookPage) => recallCatalogProposal(id, book.title);

/** Does what the page's address asks for. */
export function useEntryRequests(page: BookPage): void {
  const { id, book, params, child, sheets, canReport, unidentified, run } = page;
  const { poster, justLogged, fillLog } = params;
  const childId = child?.id ?? null;
  const celebrate = useHandler(() => {
    if (poster) void celebrateFinishedBook(id, poster, { force: true });
    else if (justLogged) void checkCelebration(childId);
  });
  useEffect(() => celebrate(), [poster, justLogged, celebrate]);

  const begins = params.report === 'propose' ? 'propose' : undefined;
  useOnce(page, !!params.report && canReport, () => sheets.open('report', begins));
  useOnce(page, !!params.nameIt && unidentified, () => sheets.open('name'));
  const splits = splitRequest(page);
  useOnce(page, !!splits, () => splits?.());
  const listing = params.listing === '1' && (photoRequest(page) ?? aiRequest(page));
  useOnce(page, !!listing, () => listing && sheets.open('volumeList', listing));
  useOnce(page, params.listing === '1' && book.kind !== 'volume', () => {
    if (!listing) run(recallList);
  });

  useEffect(() => {
    if (!fillLog) return;
    const timer = setTimeout(() => run(askForRest, fillLog), PAGE_COMES_MS);
    return () => clearTimeout(timer);
  }, [fillLog, run]);
}
