import { uncheckedPath } from './api';

export const deleteAccount = uncheckedPath<{ confirm: true }>('POST', '/push/account/delete');
