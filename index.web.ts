// The bundler's own part comes first, as it loads the others.
import '@expo/metro-runtime';
import '@/platform/app/sharedScript.web';

import { registerRootComponent } from 'expo';

import { FirstPage } from '@/areas/root/screens/FirstPage';

registerRootComponent(FirstPage);
