/*
 * Displays its own name as text and does nothing more.
 */
import { Text } from '../ui/Text';

export const CofraFundingReturn = () => <Text>CofraFundingReturn</Text>;
