export { StaffInvitationScreen as default } from '@/areas/settings/screens/StaffInvitationScreen';
