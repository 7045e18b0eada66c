export { MessagesScreen as default } from '@/components/conversations/MessagesScreen';
