/** The few icons that show before anybody is signed in. */
export {
  checkmarkCircleOutline,
  chevronForwardOutline,
  close,
  eyeOffOutline,
  eyeOutline,
  languageOutline,
  personOutline,
  settingsOutline,
} from 'ionicons/icons';
