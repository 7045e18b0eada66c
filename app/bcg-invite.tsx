export { BcgInvitationScreen as default } from '@/components/cards/BcgInvitationScreen';
