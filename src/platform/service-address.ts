import Constants from 'expo-constants';

/** During development, the bundler passes requests on to the service. */
const bundler = () => {
  const host = __DEV__ && Constants.expoConfig?.hostUri;
  return host ? `http://${host}/api` : '';
};

/** The service's address as set for the build; empty if the build has none. */
export const serviceAddress = process.env.EXPO_PUBLIC_API_URL || bundler();
