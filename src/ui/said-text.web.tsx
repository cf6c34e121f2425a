/** In browsers, screen readers say alerts and live regions without help. */
export { Text as SaidText } from 'react-native';
