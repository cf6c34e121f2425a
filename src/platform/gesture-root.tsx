/** Phones hand some touches to the libraries that asked for them here. */
export { GestureHandlerRootView as GestureRoot } from 'react-native-gesture-handler';
