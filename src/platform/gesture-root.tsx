/** On phones, react-native-gesture-handler only notices gestures inside this view. */
export { GestureHandlerRootView as GestureRoot } from 'react-native-gesture-handler';
