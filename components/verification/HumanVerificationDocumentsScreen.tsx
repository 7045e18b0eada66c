/*
 * Renders Later with this screen's name and adds nothing else.
 */
import { Later } from '../later/Later';

export const HumanVerificationDocumentsScreen = () => (
  <Later screen="HumanVerificationDocumentsScreen" />
);
