import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';

/** After this time the sheet has opened, and a tap is meant for what it shows. */
const LIES_MS = 300;

/** Lies over what has just opened, and takes the tap that was meant for the page below. */
export function SecondTapShield() {
  const [lies, setLies] = useState(true);
  useEffect(() => {
    const timer = setTimeout(() => setLies(false), LIES_MS);
    return () => clearTimeout(timer);
  }, []);
  // If this view were `collapsable`, Android would leave it out, because it draws nothing.
  return (
    lies && <View collapsable={false} onStartShouldSetResponder={() => true} style={s.shield} />
  );
}

const s = StyleSheet.create({ shield: { ...StyleSheet.absoluteFill, zIndex: 30 } });
