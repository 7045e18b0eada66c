import { Text } from '../ui/Text';

export const MessagesScreen = () => <Text>MessagesScreen</Text>;
