/*
 * Shows a field for the service's address only if the build has none, and stores what is typed as
 * it changes, without a button to save.
 */
import { useState } from 'react';
import { View } from 'react-native';

import { envDefaults, getServerUrl, setServerUrl } from '@/api/server';
import { useLoad } from '@/lib/use-load';
import { Text } from '@/ui/text';
import { TextField } from '@/ui/text-field';
import { Font, themedStyles } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

/** Asks for the service's address where the build doesn't tell it. */
export const ServerField = () => !envDefaults.serverUrl && <AddressField />;

function AddressField() {
  const s = useStyles();
  const { fieldServer } = useStrings().loginPage;
  // Stays an empty string until the stored address has been loaded.
  const { data: kept = '' } = useLoad(getServerUrl);
  // Undefined means that nothing has been typed yet, so the stored address shows. A field the user
  // has emptied holds '' and stays empty, which `||` instead of `??` would undo.
  const [typed, setTyped] = useState<string>();
  return (
    <View style={s.place}>
      <Text style={s.label}>{fieldServer}</Text>
      <TextField
        label={fieldServer}
        value={typed ?? kept}
        onChangeText={(text) => {
          setTyped(text);
          // A failed save is ignored; the field still shows the typed text.
          setServerUrl(text).catch(() => undefined);
        }}
        placeholder="https://books.example/api"
        inputMode="url"
        autoCapitalize="none"
        autoCorrect={false}
      />
    </View>
  );
}

const useStyles = themedStyles((c) => ({
  place: { gap: 8, marginTop: 14 },
  label: { fontFamily: Font.semibold, fontSize: 14, lineHeight: 20, color: c.ink2 },
}));
