/*
 * Shows the bare word CommsScreen, without state or properties.
 */
import { Text } from '../ui/Text';

export const CommsScreen = () => <Text>CommsScreen</Text>;
