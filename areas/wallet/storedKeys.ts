import { storedText } from '@/base/storage/storedKey';

export const walletViewKey = storedText('cofra:lastView', 'session');
