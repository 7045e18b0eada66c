import { AppRegistry } from 'react-native';

import { KelboFeature } from './KelboFeature';

AppRegistry.registerComponent('KelboFeature', () => KelboFeature);
