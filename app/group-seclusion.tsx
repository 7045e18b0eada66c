export { GroupSeclusionScreen as default } from '@/areas/groups/screens/GroupSeclusionScreen';
