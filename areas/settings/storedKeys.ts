import { storedText } from '@/base/storage/storedKey';

export const screenColourKey = storedText('@orvanta/settings-screen-colour', 'look');
