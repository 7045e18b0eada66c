export { ContactsWithCards as default } from '@/areas/root/screens/comms/ContactsWithCards';
