/*
 * Renders a single text, its own name, without any routing.
 */
import { Text } from '../ui/Text';

export const FeatureReturnRoute = () => <Text>FeatureReturnRoute</Text>;
