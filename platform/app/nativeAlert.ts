/** React Native's own alert. Does nothing in browsers. */
export { Alert as nativeAlert } from 'react-native';
