/*
 * Shows the sheet in which the selected books get a set. It offers two ways out: a title for a new
 * set, filled in beforehand with what the books have in common, or a tap on one of the existing
 * sets below. The typed text is the only thing kept here, together with a note of whether the
 * sheet was open at the last render. Books, targets and visibility come from the parent, which
 * also does the work after `onCreate` or `onJoin`.
 */
import { useState } from 'react';
import { Pressable, View } from 'react-native';

import { Limits } from '@/constants/limits';
import { beginning } from '@/lib/beginning';
import { type ShelfBook } from '@/store/shelf-books';
import { BottomSheet } from '@/ui/bottom-sheet';
import { CoverThumb } from '@/ui/cover-thumb';
import { MIcon } from '@/ui/symbols';
import { SheetTitle } from '@/ui/sheet-title';
import { Text } from '@/ui/text';
import { TextField } from '@/ui/text-field';
import { Font, Radius, themedStyles, useColors } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

import { defaultSetTitle } from './default-title';

const COVERS_SHOWN = 4;

/** A set that the selected books can join. */
export interface JoinTarget {
  id: string;
  title: string;
  count: number;
  cover_url: string | null;
}

/**
 * `onCreate` gets a trimmed title that is not empty. Neither choice calls `onClose`, so the parent
 * has to set `visible` to false itself after a set is made or joined.
 */
interface SetNameSheetProps {
  visible: boolean;
  books: ShelfBook[];
  targets: JoinTarget[];
  onCreate: (title: string) => void;
  onJoin: (target: JoinTarget) => void;
  onClose: () => void;
}

/** Makes a new set of the selected books, or adds them to an existing one. */
export function SetNameSheet(props: SetNameSheetProps) {
  const { visible, books, targets, onCreate, onJoin, onClose } = props;
  const { familySet: t, common } = useStrings();
  const s = useStyles();
  // Worked out at each render, but it reaches the field only when the sheet opens. If it is empty,
  // the field asks for the focus by itself, as there is nothing to accept and the user has to
  // type.
  const suggestion = beginning(defaultSetTitle(books), Limits.setTitle);
  const [text, setText] = useState('');
  const [wasVisible, setWasVisible] = useState(false);
  // Setting state while rendering makes React render again before it shows anything, so the sheet
  // never appears with the text of last time. The comparison with `wasVisible` lets this happen
  // once per change. Without it React would loop, and a suggestion that changes while the sheet is
  // open would overwrite what the user typed.
  if (visible !== wasVisible) {
    setWasVisible(visible);
    if (visible) setText(suggestion);
  }
  const name = text.trim();
  // The button is disabled without a name, but the keyboard's done key calls this too, so the
  // check is needed here as well. A title of mere spaces counts as no name.
  const create = () => name && onCreate(name);
  return (
    <BottomSheet
      visible={visible}
      onClose={onClose}
      scroll
      avoidKeyboard
      action={{ label: t.mergeAction, icon: 'check', disabled: !name, onPress: create }}
      dismiss={{ label: common.cancel, icon: 'close', onPress: onClose }}
    >
      <SheetTitle>{t.nameTitle}</SheetTitle>
      <View style={s.picked}>
        {books.slice(0, COVERS_SHOWN).map((book, at) => (
          <View key={book.id} style={[s.cover, at > 0 && s.overlapping]}>
            <CoverThumb uri={book.cover_url} title={book.title} width={28} radius={4} />
          </View>
        ))}
        <Text style={s.count}>{t.nameSub(books.length)}</Text>
      </View>
      <TextField
        label={t.namePh}
        placeholder={t.namePh}
        autoFocus={!suggestion}
        maxLength={Limits.setTitle}
        returnKeyType="done"
        value={text}
        onChangeText={setText}
        onSubmitEditing={create}
      />
      {targets.length > 0 && (
        <>
          <Text style={s.section}>{t.joinLabel}</Text>
          <View style={s.card}>
            {targets.map((target, at) => (
              <TargetRow
                key={target.id}
                target={target}
                line={at < targets.length - 1}
                onPress={() => onJoin(target)}
              />
            ))}
          </View>
        </>
      )}
    </BottomSheet>
  );
}

interface TargetRowProps {
  target: JoinTarget;
  /**
   * Whether to draw a line below the row; false for the last one, which ends at the card's edge.
   */
  line: boolean;
  onPress: () => void;
}

function TargetRow({ target, line, onPress }: TargetRowProps) {
  const { familySet: t } = useStrings();
  const s = useStyles();
  const { chevron } = useColors();
  // A set may have an empty title. The substitute is for display only: `onJoin` still gets the
  // target as it is.
  const title = target.title || t.untitled;
  return (
    <Pressable accessibilityRole="button" onPress={onPress} style={[s.target, line && s.line]}>
      <CoverThumb uri={target.cover_url} title={title} width={30} radius={4} />
      <View style={s.texts}>
        <Text numberOfLines={1} style={s.name}>
          {title}
        </Text>
        <Text style={s.meta}>{t.joinMeta(target.count)}</Text>
      </View>
      <MIcon name="chevronRight" size={18} color={chevron} />
    </Pressable>
  );
}

/**
 * Covers after the first move 10 to the left, over the one before. Their border has the colour of
 * the sheet, so it looks like a gap between them.
 */
const useStyles = themedStyles((c) => ({
  picked: { flexDirection: 'row', alignItems: 'center', marginTop: 12, marginBottom: 14 },
  cover: { borderRadius: 5, borderWidth: 1, borderColor: c.sheet },
  overlapping: { marginLeft: -10 },
  count: { marginLeft: 12, fontFamily: Font.regular, fontSize: 14, color: c.ink2 },
  section: {
    marginTop: 22,
    marginBottom: 8,
    fontFamily: Font.semibold,
    fontSize: 12,
    letterSpacing: 0.8,
    color: c.inkMid,
  },
  card: { borderRadius: Radius.inner, overflow: 'hidden', backgroundColor: c.surface },
  target: {
    minHeight: 62,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    paddingVertical: 9,
    paddingHorizontal: 14,
  },
  line: { borderBottomWidth: 1, borderBottomColor: c.line },
  texts: { flex: 1, gap: 2 },
  name: { fontFamily: Font.medium, fontSize: 15, color: c.ink },
  meta: { fontFamily: Font.regular, fontSize: 12, color: c.ink3 },
}));
