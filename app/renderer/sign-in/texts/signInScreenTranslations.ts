/*
 * Holds the texts that the sign-in screens share, in five languages, and exports them as a
 * translation module together with a check for its keys. Labels of the screens and messages for
 * failed requests are in the same table. The check and the module are built on that one table, so
 * a new entry is known to both at once.
 */
import { createI18nModule } from '../../core/i18n';

/**
 * The type of the keys is taken from this object, and isScreenText() narrows to it, so an
 * annotation with plain string keys would lose the exact names. Every entry has en, ru, es, pt-BR
 * and id. Renaming a key means changing its users as well: 'loading-sign-in', for example, is the
 * loader text of both the automatic sign-in and the server page. None of these texts has a
 * placeholder, so they can be shown just as they are.
 */
const signInScreenTranslations = {
  'user-external-sign-in': {
    en: 'Guest user',
    ru: 'Гостевой пользователь',
    es: 'Usuario invitado',
    'pt-BR': 'Usuário convidado',
    id: 'Pengguna tamu',
  },
  'user-inner-sign-in': {
    en: 'Internal user',
    ru: 'Пользователь системы',
    es: 'Usuario interno',
    'pt-BR': 'Usuário interno',
    id: 'Pengguna internal',
  },
  'change-server-sign-in': {
    en: 'Change server',
    ru: 'Сменить сервер',
    es: 'Cambiar de servidor',
    'pt-BR': 'Trocar de servidor',
    id: 'Ganti server',
  },
  'leave-link-sign-in': { en: 'Go back', ru: 'Вернуться', es: 'Volver', 'pt-BR': 'Retornar', id: 'Kembali' },
  'loading-sign-in': {
    en: 'Connecting to the server',
    ru: 'Подключение к серверу',
    es: 'Conectando con el servidor',
    'pt-BR': 'Conectando ao servidor',
    id: 'Menghubungkan ke server',
  },
  'something-went-wrong-sign-in': {
    en: 'Something went wrong',
    ru: 'Что-то пошло не так',
    es: 'Algo salió mal',
    'pt-BR': 'Algo deu errado',
    id: 'Terjadi kesalahan',
  },
  'unknown-error': {
    en: 'Unknown error',
    ru: 'Неизвестная ошибка',
    es: 'Error desconocido',
    'pt-BR': 'Erro desconhecido',
    id: 'Kesalahan tidak dikenal',
  },
  'input-password': {
    en: 'Please enter the password.',
    ru: 'Пожалуйста, введите пароль.',
    es: 'Introduzca la contraseña.',
    'pt-BR': 'Digite a senha.',
    id: 'Silakan masukkan kata sandi.',
  },
  'wrong-organization-id': {
    en: 'The organization is incorrect.',
    ru: 'ID организации неверен.',
    es: 'La organización es incorrecta.',
    'pt-BR': 'A organização está incorreta.',
    id: 'Organisasi salah.',
  },
  'wrong-secret': {
    en: 'The secret is incorrect.',
    ru: 'Секрет неверен.',
    es: 'El secreto es incorrecto.',
    'pt-BR': 'O segredo está incorreto.',
    id: 'Kode rahasia salah.',
  },
  'wrong-user-id-or-password': {
    en: 'Wrong user ID or password.',
    ru: 'Неверный ID пользователя или пароль.',
    es: 'ID de usuario o contraseña incorrectos.',
    'pt-BR': 'ID de usuário ou senha incorretos.',
    id: 'ID pengguna atau kata sandi salah.',
  },
  'invalid-token': {
    en: 'Invalid token.',
    ru: 'Недопустимый токен.',
    es: 'Token no válido.',
    'pt-BR': 'Token inválido.',
    id: 'Token tidak valid.',
  },
  'invalid-name': {
    en: 'Invalid name.',
    ru: 'Недопустимое имя.',
    es: 'Nombre no válido.',
    'pt-BR': 'Nome inválido.',
    id: 'Nama tidak valid.',
  },
  'wrong-current-password': {
    en: 'Wrong current password.',
    ru: 'Неверный текущий пароль.',
    es: 'La contraseña actual es incorrecta.',
    'pt-BR': 'A senha atual está incorreta.',
    id: 'Kata sandi saat ini salah.',
  },
  'invalid-new-password': {
    en: 'Invalid new password.',
    ru: 'Недопустимый новый пароль.',
    es: 'La nueva contraseña no es válida.',
    'pt-BR': 'A nova senha é inválida.',
    id: 'Kata sandi baru tidak valid.',
  },
  'you-entered-invalid-activation-code': {
    en: 'You entered an invalid activation code.',
    ru: 'Вы ввели неверный код активации.',
    es: 'Ha introducido un código de activación incorrecto.',
    'pt-BR': 'Você digitou um código de ativação incorreto.',
    id: 'Kode aktivasi yang Anda masukkan salah.',
  },
  'you-dont-have-account-yet': {
    en: 'You don’t have a Nerlo-Cordo account yet.',
    ru: 'У вас еще нет учетной записи в Nerlo-Cordo.',
    es: 'Aún no tiene una cuenta de Nerlo-Cordo.',
    'pt-BR': 'Você ainda não tem uma conta no Nerlo-Cordo.',
    id: 'Anda belum memiliki akun Nerlo-Cordo.',
  },
  'resource-not-available': {
    en: 'This resource is not available to the user',
    ru: 'Данный ресурс недоступен пользователю',
    es: 'Este recurso no está disponible para el usuario',
    'pt-BR': 'Este recurso não está disponível para o usuário',
    id: 'Sumber daya ini tidak tersedia bagi pengguna',
  },
  'chat-links-not-found': {
    en: 'No chat was found for this link',
    ru: 'Чат по данной ссылке не найден',
    es: 'No se encontró el chat de este enlace',
    'pt-BR': 'O chat deste link não foi encontrado',
    id: 'Obrolan untuk tautan ini tidak ditemukan',
  },
  'link-not-found': {
    en: 'Link not found',
    ru: 'Ссылка не найдена',
    es: 'No se encontró el enlace',
    'pt-BR': 'O link não foi encontrado',
    id: 'Tautan tidak ditemukan',
  },
  'validity-link-expired': {
    en: 'The link has expired',
    ru: 'Срок действия ссылки истек',
    es: 'El enlace ha caducado',
    'pt-BR': 'O link expirou',
    id: 'Tautan telah kedaluwarsa',
  },
};

/**
 * Narrows any string to a key of the table, so that a key known only at run time can be looked up
 * with its type checked. For 'link-not-found' the answer is true and the compiler then accepts it
 * as a key. For a string that is not in the table it is false, and the caller needs another text.
 */
export function isScreenText(key: string): key is keyof typeof signInScreenTranslations {
  // Looks at the table's own keys only. The in operator would also find inherited names, so
  // 'toString' would pass as a text.
  return Object.hasOwn(signInScreenTranslations, key);
}

/**
 * The way to the texts for other modules, which call t() with a key, as the server page does for
 * its loader. It is created once, when this module loads.
 */
export const screenTexts = createI18nModule(signInScreenTranslations);
