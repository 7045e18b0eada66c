import { AppRegistry, type ComponentProvider } from 'react-native';

/** Android opens the feature by this name. */
export const registerFeature = (name: string, provider: ComponentProvider): void =>
  void AppRegistry.registerComponent(name, provider);
