import { AppRegistry } from 'react-native';

import { BrovikManagerFeature } from './BrovikManagerFeature';

AppRegistry.registerComponent('BrovikManagerFeature', () => BrovikManagerFeature);
