export { GroupSeclusionScreen as default } from '@/components/groups/GroupSeclusionScreen';
