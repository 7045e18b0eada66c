import { registerRootComponent } from 'expo';
import { Text } from 'react-native';

/** For what React Native and Expo cost by themselves. */
const EmptyApp = () => <Text>Nothing else</Text>;

registerRootComponent(EmptyApp);
