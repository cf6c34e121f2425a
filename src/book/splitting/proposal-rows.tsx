import { ActivityIndicator, Pressable } from 'react-native';

import { Card } from '@/ui/card';
import { IconList } from '@/ui/icons';
import { Text } from '@/ui/text';
import { Font, themedStyles, useColors } from '@/ui/theme';

import { type BookPage, useBookPage } from '../page/book-page';
import { aiRequest, useAiSplit } from './use-ai-split';
import { type VolumeListRequest } from './volume-list-request';

/** The list that was read from a photo, to be looked over. */
export function photoRequest({ catalogProposal }: BookPage): VolumeListRequest | null {
  if (!catalogProposal) return null;
  const { action, volumes, count } = catalogProposal.proposal;
  return { source: 'photo', mode: action, initial: volumes, count };
}

/** Lists of volumes that were found, and the search for them. */
export function Proposals() {
  const page = useBookPage();
  const { book, access, catalogReading, sheets, t } = page;
  const { listingSheet: says, pageEvidence } = t;
  const ai = useAiSplit(page);
  const request = photoRequest(page) ?? (ai.proposal && aiRequest(page));
  return (
    <>
      {request && !access.isChild && (
        <ProposalRow
          label={
            request.mode === 'split'
              ? says.rowSplit(request.initial.length || (request.count ?? 0))
              : says.rowAdd(request.initial.length)
          }
          onPress={() => sheets.open('volumeList', request)}
        />
      )}
      {ai.busy && <BusyCard label={`${t.setSplitAuto}…`} />}
      {catalogReading && book.kind !== 'set' && <BusyCard label={`${pageEvidence.catalogTask}…`} />}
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
