/*
 * Draws the form for a child's name, birthday and photo, the names of the children already added,
 * and the question of the user's relation. It holds no state of its own: values come in as props,
 * and each change goes back through a callback. The parent therefore does the saving, opens the
 * photo choice and the birthday sheet, and empties the form. The relation is asked once for the
 * user and not per child, which is why it is kept apart from `NewChild`.
 */
import { Pressable, View } from 'react-native';

import { formatAge } from '@/api/current-child';
import { Limits } from '@/constants/limits';
import { IconCheck, IconPlus } from '@/ui/icons';
import { Text } from '@/ui/text';
import { TextField } from '@/ui/text-field';
import { Font, Radius, themedStyles, useColors } from '@/ui/theme';
import { useStrings, useUiLang } from '@/ui/use-strings';

import { typedName } from '../child/child-form';
import { type OwnPhoto } from '../child/own-photo';
import { PhotoButton } from './photo-button';
import { type RelationChoice, RelationGrid } from './relation-grid';
import { useStepStyles } from './step-styles';

/** The child whose details the user is typing. */
export interface NewChild {
  /**
   * Held as `typedName` returns it, so it may still have spaces around it. Whoever saves it has to
   * tidy it first.
   */
  name: string;
  /**
   * Null until a day has been picked. The text is shown in the form as it stands.
   */
  birthday: string | null;
  photo: OwnPhoto | null;
}

/**
 * The empty form. It is one shared object, so changes must build a new object, as spreading a part
 * over it does, and not write into it.
 */
export const NO_CHILD: NewChild = { name: '', birthday: null, photo: null };

interface KidStepProps {
  /**
   * Children that are already saved. The first one also lends its name to the relation question
   * when the name field is blank.
   */
  added: readonly { id: string; name: string }[];
  child: NewChild;
  relation: RelationChoice;
  /**
   * Disables "add another" and "later" while something is being saved. The fields stay open to
   * input.
   */
  busy: boolean;
  /**
   * Gets just the fields that changed. The parent must merge them into the child, or typing a name
   * would lose the birthday and the photo.
   */
  onChild: (part: Partial<NewChild>) => void;
  onPhoto: () => void;
  onBirthday: () => void;
  /**
   * Saving and emptying the form are both left to the parent. The new child shows up as a chip
   * once it comes back in `added`.
   */
  onAddAnother: () => void;
  onRelation: (relation: RelationChoice) => void;
  /**
   * Leads out of the step without handing over the form, so the parent gets no chance here to tell
   * what was typed from what was saved.
   */
  onLater: () => void;
}

/** The first children, and what the user is to them. */
export function KidStep(props: KidStepProps) {
  const { added, child, relation, busy, onChild } = props;
  const { welcome: t, settingsPage } = useStrings();
  const lang = useUiLang();
  const step = useStepStyles();
  const s = useStyles();
  const c = useColors();
  // May come out empty. The birthday button then filters it away, so that no separator dot is left
  // behind the date.
  const age = formatAge(child.birthday, lang);
  // The child being typed comes first, then the first one added. With a name of two spaces and
  // 'Mia' in `added`, the trimmed name is empty and the question is about Mia. With neither,
  // `label` is undefined and the wording without a name is used. `||` matters here, as `??` would
  // let the empty string through.
  const label = child.name.trim() || added[0]?.name;
  return (
    <View>
      <Text accessibilityRole="header" style={step.title}>
        {t.kidTitle}
      </Text>
      <Text style={step.sub}>{t.kidSub}</Text>
      {added.length > 0 && (
        <View style={s.added}>
          {added.map(({ id, name }) => (
            <View key={id} style={s.chip}>
              <IconCheck size={14} color={c.tintInk} strokeWidth={2.4} />
              <Text style={s.chipLabel}>{name}</Text>
            </View>
          ))}
        </View>
      )}
      <View style={s.card}>
        <View style={s.row}>
          <PhotoButton
            photo={child.photo?.uri ?? null}
            size={72}
            hint={child.photo ? settingsPage.avatarTapChange : settingsPage.avatarOptional}
            onPress={props.onPhoto}
          />
          <View style={s.name}>
            <Text style={step.label}>{settingsPage.childName}</Text>
            <TextField
              label={settingsPage.childName}
              placeholder={settingsPage.childNamePh}
              maxLength={Limits.childNameWidth}
              returnKeyType="done"
              value={child.name}
              onChangeText={(text) => onChild({ name: typedName(text) })}
            />
          </View>
        </View>
        <View>
          <Text style={step.label}>{settingsPage.childBirthday}</Text>
          <Pressable accessibilityRole="button" onPress={props.onBirthday} style={s.birthday}>
            <Text style={[s.birthdayText, !child.birthday && s.placeholder]}>
              {child.birthday ? [child.birthday, age].filter(Boolean).join(' · ') : t.birthdayPick}
            </Text>
          </Pressable>
        </View>
      </View>
      <Pressable
        accessibilityRole="button"
        disabled={busy}
        onPress={props.onAddAnother}
        style={s.another}
      >
        <IconPlus size={16} color={c.ink2} />
        <Text style={s.anotherLabel}>{t.addAnother}</Text>
      </Pressable>
      <Text style={[step.label, s.question]}>
        {label ? t.relationTitle(label) : t.relationAnon}
      </Text>
      <RelationGrid value={relation} onChange={props.onRelation} />
      <Pressable
        accessibilityRole="button"
        disabled={busy}
        hitSlop={12}
        onPress={props.onLater}
        style={s.later}
      >
        <Text style={s.laterLabel}>{t.later}</Text>
      </Pressable>
    </View>
  );
}

/**
 * `placeholder` changes nothing but the colour, so it has to come after `birthdayText` in the
 * style list to take effect.
 */
const useStyles = themedStyles((c, shadows) => ({
  added: { flexDirection: 'row', flexWrap: 'wrap', gap: 8, marginBottom: 12 },
  chip: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 6,
    paddingHorizontal: 12,
    paddingVertical: 7,
    borderRadius: Radius.pill,
    backgroundColor: c.tint,
  },
  chipLabel: { fontFamily: Font.semibold, fontSize: 13, lineHeight: 18, color: c.tintInk },
  card: {
    gap: 16,
    padding: 16,
    borderRadius: Radius.card,
    backgroundColor: c.surface,
    ...shadows.card,
  },
  row: { flexDirection: 'row', gap: 16 },
  name: { flex: 1 },
  birthday: {
    minHeight: 52,
    justifyContent: 'center',
    paddingHorizontal: 16,
    borderRadius: Radius.inner,
    borderWidth: 1,
    borderColor: c.hairline,
  },
  birthdayText: { fontFamily: Font.medium, fontSize: 16, lineHeight: 22, color: c.ink },
  placeholder: { color: c.ink4 },
  another: {
    minHeight: 48,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 8,
    marginTop: 12,
    borderRadius: Radius.inner,
    borderWidth: 1.5,
    borderStyle: 'dashed',
    borderColor: c.ink4,
  },
  anotherLabel: { fontFamily: Font.medium, fontSize: 14, lineHeight: 20, color: c.ink2 },
  question: { marginTop: 24, fontSize: 15, lineHeight: 21 },
  later: { alignSelf: 'center', marginTop: 22 },
  laterLabel: { fontFamily: Font.medium, fontSize: 15, lineHeight: 22, color: c.accentText },
}));
