export { GroupInvitationScreen as default } from '@/components/groups/GroupInvitationScreen';
