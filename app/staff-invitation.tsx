export { StaffInvitationScreen as default } from '@/components/settings/StaffInvitationScreen';
