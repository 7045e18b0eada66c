/*
 * Consists of one text with its own name, without state.
 */
import { Text } from '../ui/Text';

export const ServicesScreen = () => <Text>ServicesScreen</Text>;
