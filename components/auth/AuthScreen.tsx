/*
 * Shows the bare word AuthScreen, without state or properties.
 */
import { Text } from '../ui/Text';

export const AuthScreen = () => <Text>AuthScreen</Text>;
