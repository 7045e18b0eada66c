export { GroupInvitationScreen as default } from '@/areas/groups/screens/GroupInvitationScreen';
