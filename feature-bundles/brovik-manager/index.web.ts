import { AppRegistry } from 'react-native';

import { BrovikManagerFeature } from './BrovikManagerFeature';

AppRegistry.registerComponent('BrovikManagerFeature', () => BrovikManagerFeature);
AppRegistry.runApplication('BrovikManagerFeature', { rootTag: document.getElementById('root') });
