export { ContactsScreen as default } from '@/areas/people/screens/ContactsScreen';
