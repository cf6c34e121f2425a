/*
 * Collects an invite code and the choice of which family remains, then sends the merge request.
 * The typed text is kept in its display form, and `plainInvite` derives from it the code that is
 * sent. The submit button stays disabled while there is no such code or a request is running. The
 * parent closes the sheet through `onSubmitted`, which is called only after a success.
 */
import { useState } from 'react';
import { Pressable } from 'react-native';

import { requestMerge } from '@/api/family';
import { useAction } from '@/lib/use-action';
import { asChosen } from '@/platform/as-chosen';
import { BottomSheet } from '@/ui/bottom-sheet';
import { SheetTitle } from '@/ui/sheet-title';
import { Text } from '@/ui/text';
import { TextField } from '@/ui/text-field';
import { Font, Radius, themedStyles } from '@/ui/theme';
import { useToast } from '@/ui/toast';
import { useStrings } from '@/ui/use-strings';

import { plainInvite, typedInvite } from '../switch/invite-code';

interface MergeSheetProps {
  visible: boolean;
  onClose: () => void;
  familyName: string;
  onSubmitted: () => void;
  /** Loads the family again: the request may have been made, and only its answer was lost. */
  reload: () => Promise<void>;
}

/** Asks another family to merge with this one. */
export function MergeSheet(props: MergeSheetProps) {
  const { visible, onClose, familyName, onSubmitted, reload } = props;
  const { familyPage: t } = useStrings();
  const s = useStyles();
  const toast = useToast();
  const [typed, setTyped] = useState('');
  const code = plainInvite(typed);
  // `mine` and `theirs` are seen from this phone: `mine` keeps the user's current family. Unlike
  // the typed code, the choice isn't reset after a request.
  const [kept, setKept] = useState<'mine' | 'theirs'>('mine');
  // The reload starts whether the request succeeds or fails, and nobody waits for it. A failure
  // still passes through `finally`, so the toast, the clearing and `onSubmitted` are skipped, and
  // the typed code stays for another try.
  const send = useAction(async () => {
    if (!code) return;
    await requestMerge(code, kept).finally(() => void reload());
    toast.show(t.mergeSent, 'success');
    setTyped('');
    onSubmitted();
  });
  // `as const` keeps the first entries as the literals `mine` and `theirs`; as plain strings they
  // would not fit `setKept`.
  const sides = [
    ['mine', t.mergePrimaryMine(familyName)],
    ['theirs', t.mergePrimaryTheirs],
  ] as const;
  return (
    <BottomSheet
      visible={visible}
      onClose={onClose}
      closeX
      scroll
      avoidKeyboard
      action={{
        label: t.mergeSubmit,
        icon: 'check',
        busy: send.busy,
        disabled: !code || send.busy,
        onPress: send.run,
      }}
    >
      <SheetTitle>{t.mergeSheetTitle}</SheetTitle>
      <Text style={s.sub}>{t.mergeSheetSub}</Text>
      <TextField
        label={t.mergeCodePh}
        placeholder={t.mergeCodePh}
        autoCapitalize="characters"
        autoCorrect={false}
        value={typed}
        onChangeText={(text) => setTyped(typedInvite(text))}
      />
      <Text style={s.label}>{t.mergePrimaryLabel}</Text>
      {sides.map(([side, label]) => (
        <Pressable
          key={side}
          accessibilityRole="button"
          {...asChosen(side === kept)}
          onPress={() => setKept(side)}
          style={[s.side, side === kept && s.chosen]}
        >
          <Text style={[s.sideLabel, side === kept && s.chosenLabel]}>{label}</Text>
        </Pressable>
      ))}
      <Text style={s.hint}>{t.mergePrimaryHint}</Text>
    </BottomSheet>
  );
}

/**
 * A side has a transparent border of the same width as the chosen one, so choosing it only changes
 * the colour and nothing moves.
 */
const useStyles = themedStyles((c) => ({
  sub: {
    marginTop: 6,
    marginBottom: 16,
    fontFamily: Font.regular,
    fontSize: 14,
    lineHeight: 21,
    color: c.ink2,
  },
  label: {
    marginTop: 20,
    marginBottom: 8,
    fontFamily: Font.semibold,
    fontSize: 13,
    lineHeight: 18,
    color: c.ink2,
  },
  side: {
    minHeight: 50,
    justifyContent: 'center',
    marginBottom: 8,
    paddingHorizontal: 15,
    paddingVertical: 10,
    borderRadius: Radius.inner,
    borderWidth: 1.5,
    borderColor: 'transparent',
    backgroundColor: c.surface,
  },
  chosen: { borderColor: c.accent },
  sideLabel: { fontFamily: Font.medium, fontSize: 14, lineHeight: 20, color: c.ink2 },
  chosenLabel: { fontFamily: Font.semibold, color: c.ink },
  hint: { marginTop: 6, fontFamily: Font.regular, fontSize: 12, lineHeight: 18, color: c.ink3 },
}));
