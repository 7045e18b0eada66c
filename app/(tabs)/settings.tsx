export { SettingsScreen as default } from '@/areas/settings/screens/SettingsScreen';
