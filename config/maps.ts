/** Links to places begin with it, and messages with such a link are shown as a place. */
export const MAP_SERVICE_URL = process.env.EXPO_PUBLIC_MAP_SERVICE_URL || 'https://maps.google.com';
