export { BcgInvitationScreen as default } from '@/areas/cards/screens/BcgInvitationScreen';
