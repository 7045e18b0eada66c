export { ContactsWithSections as default } from '@/areas/root/screens/comms/ContactsWithSections';
