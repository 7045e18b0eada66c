/*
 * Shows the bare word ContactsScreen, without state or properties.
 */
import { Text } from '../ui/Text';

export const ContactsScreen = () => <Text>ContactsScreen</Text>;
