/** The few icons that show before anybody is signed in. */
export { checkmarkCircleOutline, close, eyeOffOutline, eyeOutline, personOutline, settingsOutline } from 'ionicons/icons';
