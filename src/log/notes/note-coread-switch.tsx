import { strings } from '@/strings';
import { Switch } from '@/ui/switch';

import { NoteRow } from './note-row';

interface NoteCoreadSwitchProps {
  value: boolean;
  onChange: (value: boolean) => void;
  uiLang: string;
  /** On a dark sheet. */
  dark?: boolean;
}

/** Whether a note comes first when somebody opens the reading mode for the book. */
export function NoteCoreadSwitch({ value, onChange, uiLang, dark = false }: NoteCoreadSwitchProps) {
  const { notes: t } = strings(uiLang);
  return (
    <NoteRow label={t.coreadSwitch} hint={t.coreadSwitchDesc} dark={dark}>
      <Switch
        accessibilityLabel={t.coreadSwitch}
        onDark={dark}
        value={value}
        onValueChange={onChange}
      />
    </NoteRow>
  );
}
