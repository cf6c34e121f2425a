/*
 * Draws the inputs of a child's profile without keeping any of the values. Each input hands its
 * change up through onChange as a part of the form, and the new value comes back down in `form`.
 * The only state here is whether the birthday wheel is open. Birthdays travel as text and become a
 * Date just for the wheel.
 */
import { use, useEffect, useRef, useState } from 'react';
import { Pressable, View } from 'react-native';

import { formatAge } from '@/api/current-child';
import { Limits } from '@/constants/limits';
import { localDate } from '@/lib/day';
import { whenDrawn } from '@/lib/when-drawn';
import { type Child } from '@/store/children';
import { DateWheel, defaultBirthday, minBirthday } from '@/ui/date-wheel';
import { dismissKeyboard } from '@/ui/dismiss-keyboard';
import { FilterChip } from '@/ui/filter-chip';
import { IconClose } from '@/ui/icons';
import { RevealInSheet } from '@/ui/sheet/reveal';
import { Text } from '@/ui/text';
import { TextField } from '@/ui/text-field';
import { Font, ON_DARK, Radius, themedStyles, useColors } from '@/ui/theme';
import { useStrings, useUiLang } from '@/ui/use-strings';

import { AvatarControl } from './avatar-control';
import { birthdayDate, type ChildForm, shownAvatar, typedName, withoutAvatar } from './child-form';

interface ChildFieldsProps {
  child: Child | null;
  /**
   * Belongs to the parent, so an input shows a change only after the parent has merged it.
   */
  form: ChildForm;
  /**
   * Gets only the fields that changed, such as `{ gender: 'girl' }`. The parent must merge them
   * into the latest form, or the other fields would be lost.
   */
  onChange: (part: Partial<ChildForm>) => void;
  dark: boolean;
}

/** Over the dark reading screen only name and birthday are asked for. */
export function ChildFields({ child, form, onChange, dark }: ChildFieldsProps) {
  const { settingsPage: t } = useStrings();
  const s = useStyles();
  // Used for the avatar only. With the field emptied while Mia is edited, it is still "Mia"; for a
  // new child it is empty.
  const name = form.name.trim() || child?.name || '';
  return (
    <View>
      {!dark && (
        <AvatarControl
          photo={shownAvatar(form.avatar, child)}
          name={name}
          onPick={(avatar) => onChange({ avatar })}
          onRemove={() => onChange({ avatar: withoutAvatar(child) })}
        />
      )}
      <Text style={[s.label, dark && s.labelOnDark]}>{t.childName}</Text>
      <TextField
        label={t.childName}
        placeholder={t.childNamePh}
        maxLength={Limits.childNameWidth}
        dark={dark}
        value={form.name}
        onChangeText={(text) => onChange({ name: typedName(text) })}
      />
      <BirthdayField
        birthday={form.birthday}
        onChange={(birthday) => onChange({ birthday })}
        dark={dark}
      />
      {!dark && (
        <>
          <Text style={s.label}>{t.childGender}</Text>
          <View accessibilityRole="radiogroup" accessibilityLabel={t.childGender} style={s.chips}>
            {(
              [
                ['girl', t.childGenderGirl],
                ['boy', t.childGenderBoy],
                [null, t.childGenderNone],
              ] as const
            ).map(([gender, label]) => (
              <FilterChip
                key={label}
                label={label}
                active={form.gender === gender}
                onPress={() => onChange({ gender })}
              />
            ))}
          </View>
        </>
      )}
    </View>
  );
}

interface BirthdayFieldProps {
  /**
   * Text such as 2021-05-05, or null when no birthday is given.
   */
  birthday: string | null;
  onChange: (birthday: string | null) => void;
  dark: boolean;
}

function BirthdayField({ birthday, onChange, dark }: BirthdayFieldProps) {
  const { settingsPage: t } = useStrings();
  const lang = useUiLang();
  const s = useStyles();
  // The icon takes its colour as a prop, so it can't come from the styles below.
  const { ink3 } = useColors();
  const [isOpen, setOpen] = useState(false);
  // Null while the wheel is closed, because the view is mounted only when isOpen is true.
  const wheel = useRef<View>(null);
  const reveal = use(RevealInSheet);
  // Runs after the wheel has been mounted, and scrolls only once it has been drawn. What whenDrawn
  // returns serves as the effect's cleanup, and the check of the ref covers a wheel that is gone
  // by then.
  useEffect(() => {
    if (!isOpen) return;
    // On a small phone, the wheel opens below the part of the sheet that can be seen. On others, the
    // sheet first grows as far as it can.
    return whenDrawn(() => wheel.current && reveal(wheel.current));
  }, [isOpen, reveal]);
  // 2021-05-05 becomes 5 May 2021 at 12:00 local time, which localDate turns back into the same
  // day. Null leaves the wheel to start at the default.
  const date = birthdayDate(birthday);
  const age = formatAge(birthday, lang);
  // Opening an empty field writes the default birthday at once, so that the field and the wheel
  // show the same day before the wheel is turned. Closing keeps that day; only clear takes it
  // away. A birthday that is already there isn't touched by opening.
  const toggle = () => {
    dismissKeyboard();
    if (!isOpen && !date) onChange(localDate(defaultBirthday()));
    setOpen(!isOpen);
  };
  // The wheel closes too, as it would otherwise go on showing a day while the field is empty.
  // Opening it again starts from the default birthday.
  const clear = () => {
    onChange(null);
    setOpen(false);
  };
  return (
    <>
      <View style={s.labels}>
        <Text style={[s.label, dark && s.labelOnDark]}>{t.childBirthdayShort}</Text>
        <Text style={[s.hint, dark && s.labelOnDark]}>{t.childBirthdayHint}</Text>
      </View>
      <View style={[s.field, dark && s.fieldOnDark]}>
        <Pressable
          accessibilityRole="button"
          accessibilityLabel={`${t.childBirthdayShort} ${birthday ?? t.childBirthdayPh}`}
          aria-expanded={isOpen}
          onPress={toggle}
          style={s.day}
        >
          <Text style={[s.value, dark && s.valueOnDark, !birthday && s.placeholder]}>
            {birthday ?? t.childBirthdayPh}
          </Text>
          {!!age && <Text style={[s.age, dark && s.ageOnDark]}>{age}</Text>}
        </Pressable>
        {!!birthday && (
          <Pressable
            accessibilityRole="button"
            accessibilityLabel={t.clearBirthday}
            hitSlop={12}
            onPress={clear}
          >
            <IconClose size={16} color={dark ? ON_DARK.ink3 : ink3} />
          </Pressable>
        )}
      </View>
      {isOpen && (
        <View ref={wheel} style={s.wheel}>
          <DateWheel
            initial={date ?? defaultBirthday()}
            min={minBirthday()}
            max={new Date()}
            lang={lang}
            dark={dark}
            onChange={(day) => onChange(localDate(day))}
          />
        </View>
      )}
    </>
  );
}

/**
 * The OnDark styles set colours only and stand after their base style in each array, where the
 * later one wins. Sizes and spacing therefore have to be changed in the base style alone.
 */
const useStyles = themedStyles((c) => ({
  labels: { flexDirection: 'row', alignItems: 'baseline', gap: 8 },
  label: {
    marginTop: 18,
    marginBottom: 8,
    fontFamily: Font.semibold,
    fontSize: 13,
    lineHeight: 18,
    color: c.ink2,
  },
  labelOnDark: { color: ON_DARK.ink2 },
  hint: { flex: 1, fontFamily: Font.regular, fontSize: 12, lineHeight: 18, color: c.ink3 },
  field: {
    minHeight: 52,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 10,
    paddingRight: 16,
    borderRadius: Radius.inner,
    borderWidth: 1,
    borderColor: c.hairline,
    backgroundColor: c.surface,
  },
  fieldOnDark: { borderColor: ON_DARK.line, backgroundColor: ON_DARK.fill },
  day: { flex: 1, minHeight: 50, flexDirection: 'row', alignItems: 'center', paddingLeft: 16 },
  value: { flex: 1, fontFamily: Font.medium, fontSize: 16, lineHeight: 22, color: c.ink },
  valueOnDark: { color: ON_DARK.ink },
  placeholder: { color: c.ink4 },
  age: {
    paddingHorizontal: 10,
    paddingVertical: 4,
    borderRadius: Radius.pill,
    overflow: 'hidden',
    fontFamily: Font.medium,
    fontSize: 12,
    lineHeight: 16,
    backgroundColor: c.tint,
    color: c.tintInk,
  },
  ageOnDark: { backgroundColor: ON_DARK.fill, color: ON_DARK.ink },
  wheel: { marginTop: 8 },
  chips: { flexDirection: 'row', gap: 8 },
}));
