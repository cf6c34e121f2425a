/** Browsers know what an alert and a live region are. */
export { Text as SaidText } from 'react-native';
