// The router comes second: it loads the screens, which count on what the first has prepared.
import '@/areas/root/bundleEntry';
import 'expo-router/entry';
