import { AppRegistry, type ComponentProvider } from 'react-native';

/** Here a feature is a page of its own, which shows it at once. */
export function registerFeature(name: string, provider: ComponentProvider): void {
  AppRegistry.registerComponent(name, provider);
  AppRegistry.runApplication(name, { rootTag: document.getElementById('root') });
}
