/** Something has failed, and another try may help. */
export const alertModalTranslations = {
  'alert-title': { ru: 'Ошибка', en: 'Error' },
  'alert-description': {
    ru: 'Что-то пошло не так, повторите попытку позже',
    en: 'Something went wrong, please try again later',
  },
  'alert-close-text': { ru: 'Закрыть', en: 'Close' },
  'alert-refused': {
    ru: 'Что-то пошло не так. Введенное не потеряно',
    en: 'Something went wrong. What you entered is not lost',
  },
  'alert-retry': { ru: 'Повторить', en: 'Try again' },
};
