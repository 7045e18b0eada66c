import { AppRegistry } from 'react-native';

import { KelboFeature } from './KelboFeature';

AppRegistry.registerComponent('KelboFeature', () => KelboFeature);
AppRegistry.runApplication('KelboFeature', { rootTag: document.getElementById('root') });
