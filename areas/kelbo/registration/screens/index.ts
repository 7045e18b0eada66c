/*
 * Gathers the registration screens and their back handler in one object of the shape RoomScreens,
 * where selections and settingsPages are looked up by key and clientSettings is a list of
 * components.
 */
import type { RoomScreens } from '../../workspace/screens/roomScreens';
import { goBackInOwnBusinesses } from '../ownBusinesses';
import { BusinessProfilePage } from './BusinessProfileList';
import { KelboProfessionalProfile } from './KelboProfessionalProfile';
import { OwnBusinessPanel } from './OwnBusinessPanel';
import { RegistrationCover } from './RegistrationCover';

export const registrationScreens: RoomScreens = {
  selections: { 'own-business': OwnBusinessPanel },
  settingsPages: { business: BusinessProfilePage },
  clientSettings: [KelboProfessionalProfile],
  Cover: RegistrationCover,
  goBack: goBackInOwnBusinesses,
};
