/*
 * Shows its own name as plain text and reads no state.
 */
import { Text } from '../ui/Text';

export const HomeScreen = () => <Text>HomeScreen</Text>;
