import { registerRootComponent } from 'expo';
import { Text } from 'react-native';

/** What the toolkit costs by itself. */
const EmptyApp = () => <Text>Nothing else</Text>;

registerRootComponent(EmptyApp);
