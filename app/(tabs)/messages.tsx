export { MessagesScreen as default } from '@/areas/conversations/screens/MessagesScreen';
