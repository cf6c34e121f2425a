import Constants from 'expo-constants';

/** While developing, the bundler answers for the service too. */
const bundler = () => {
  const host = __DEV__ && Constants.expoConfig?.hostUri;
  return host ? `http://${host}/api` : '';
};

/** Where the service is, as the build tells it; empty in a build that doesn't. */
export const serviceAddress = process.env.EXPO_PUBLIC_API_URL || bundler();
