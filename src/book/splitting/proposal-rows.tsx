/*
 * Shows lists of volumes that were found for a book, and the search for them. A list comes from a
 * photo or from the AI search; both take the shape of one request, which gives the row its label
 * and goes unchanged to the `volumeList` sheet when pressed. A busy card covers the time before a
 * list is there.
 */
import { ActivityIndicator, Pressable } from 'react-native';

import { type UiStrings } from '@/strings';
import { Card } from '@/ui/card';
import { IconList } from '@/ui/icons';
import { Text } from '@/ui/text';
import { Font, themedStyles, useColors } from '@/ui/theme';

import { type BookPage, useBookPage } from '../page/book-page';
import { type VolumeListRequest } from '../page/volume-list-request';
import { aiRequest, useAiSplitOpener } from './use-ai-split';

/** The list that was read from a photo, to be looked over. */
export function photoRequest({ catalogProposal }: BookPage): VolumeListRequest | null {
  // Null lets `Proposals` fall back to the AI list.
  if (!catalogProposal) return null;
  const { action, volumes, count } = catalogProposal.proposal;
  return { source: 'photo', mode: action, initial: volumes, count };
}

/**
 * An AI list is labelled by its source, whatever its mode; other lists are labelled by what would
 * happen to the volumes.
 */
function labelOf({ source, mode, initial, count }: VolumeListRequest, t: UiStrings): string {
  const { rowAi, rowSplit, rowAdd } = t.listingSheet;
  if (source === 'ai') return rowAi(initial.length);
  // When splitting, `count` helps only if no volumes were read: 0 volumes and a count of 12 give
  // 12, but 5 volumes and a count of 12 give 5. Without either, the number is 0.
  return mode === 'split' ? rowSplit(initial.length || (count ?? 0)) : rowAdd(initial.length);
}

/** Lists of volumes that were found, and the search for them. */
export function Proposals() {
  const page = useBookPage();
  const { book, access, catalogReading, aiSplit, sheets, t } = page;
  // A hook, so it runs in each render, whether or not there is a list to show.
  useAiSplitOpener(page);
  // The photo's list takes precedence: an AI list appears only when there is none from a photo.
  const request = photoRequest(page) ?? aiRequest(page);
  const isReading = catalogReading && book.kind !== 'set';
  // The row and the busy card are independent and can appear together. Children see the card but
  // not the row. If both searches run, the card names the AI one.
  return (
    <>
      {request && !access.isChild && (
        <ProposalRow
          label={labelOf(request, t)}
          onPress={() => sheets.open('volumeList', request)}
        />
      )}
      {(aiSplit.busy || isReading) && (
        <BusyCard label={`${aiSplit.busy ? t.setSplitAuto : t.pageEvidence.catalogTask}…`} />
      )}
    </>
  );
}

function ProposalRow({ label, onPress }: { label: string; onPress: () => void }) {
  const { listingSheet } = useBookPage().t;
  const s = useStyles();
  const { accentText } = useColors();
  return (
    <Pressable
      accessibilityRole="button"
      onPress={onPress}
      style={({ pressed }) => pressed && s.pressed}
    >
      <Card style={s.row}>
        <IconList size={20} color={accentText} />
        <Text style={s.text}>{label}</Text>
        <Text style={s.go}>{listingSheet.rowGo}</Text>
      </Card>
    </Pressable>
  );
}

function BusyCard({ label }: { label: string }) {
  const s = useStyles();
  const { accentText } = useColors();
  return (
    <Card style={s.row}>
      <ActivityIndicator size="small" color={accentText} />
      <Text style={s.text}>{label}</Text>
    </Card>
  );
}

const useStyles = themedStyles((c) => ({
  row: { flexDirection: 'row', alignItems: 'center', gap: 10, paddingVertical: 14 },
  pressed: { opacity: 0.7 },
  text: { flex: 1, fontFamily: Font.medium, fontSize: 14, lineHeight: 20, color: c.ink },
  go: { fontFamily: Font.semibold, fontSize: 14, lineHeight: 20, color: c.accentText },
}));
