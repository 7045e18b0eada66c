export { AuthScreen as default } from '@/areas/account/screens/signIn/AuthScreen';
