// New versions of the application.

import type { Texts } from '#contract/texts/languages.ts';

export const UPDATE_TEXTS = {
  'update.title': {
    fr: 'Nouvelle version prête {{version}}',
    en: 'New version ready {{version}}',
    es: 'Nueva versión lista {{version}}',
  },
  'update.toastMeta': {
    fr: 'Clique pour redémarrer et installer',
    en: 'Click to restart and install',
    es: 'Haz clic para reiniciar e instalar',
  },
  'update.restart': { fr: 'Redémarrer', en: 'Restart', es: 'Reiniciar' },
  'update.later': { fr: 'Plus tard', en: 'Later', es: 'Más tarde' },
  'update.installFailed': {
    fr: 'Installation impossible',
    en: 'Cannot install',
    es: 'No se puede instalar',
  },
  'update.blockedTitle': {
    fr: 'Les mises à jour ne pourront pas s’installer',
    en: 'Updates will not be able to install',
    es: 'Las actualizaciones no podrán instalarse',
  },
  'update.blockedDismiss': { fr: 'Compris', en: 'Got it', es: 'Entendido' },
  'update.blocked.notInApplications': {
    fr: 'Orvane ne tourne pas depuis le dossier Applications. Glisse Orvane.app dans Applications, puis relance-le.',
    en: 'Orvane is not running from the Applications folder. Drag Orvane.app into Applications, then launch it again.',
    es: 'Orvane no se ejecuta desde la carpeta Aplicaciones. Arrastra Orvane.app a Aplicaciones y vuelve a abrirlo.',
  },
  'update.blocked.shipitNotSpawned': {
    fr: 'macOS n’a pas lancé l’installateur (ta session est dans un état dégradé). La mise à jour reste téléchargée et sera retentée à la prochaine fermeture d’Orvane. Si elle ne s’applique toujours pas, redémarre ton Mac, ou ferme puis rouvre ta session, et relance-la.',
    en: 'macOS did not launch the installer (your session is in a degraded state). The update stays downloaded and will be retried the next time Orvane quits. If it still does not apply, restart your Mac — or log out and back in — and run it again.',
    es: 'macOS no inició el instalador (tu sesión está en un estado degradado). La actualización queda descargada y se reintentará la próxima vez que se cierre Orvane. Si sigue sin aplicarse, reinicia tu Mac, o cierra la sesión y vuelve a abrirla, e inténtalo de nuevo.',
  },
  'update.blocked.noEffect': {
    fr: 'Le redémarrage n’a pas eu lieu. Vérifie qu’Orvane est installé dans le dossier Applications (et non lancé depuis l’image disque), puis réessaie.',
    en: 'The restart did not happen. Check that Orvane is installed in the Applications folder (not launched from the disk image), then try again.',
    es: 'El reinicio no se produjo. Comprueba que Orvane está instalado en la carpeta Aplicaciones (y no abierto desde la imagen de disco) e inténtalo de nuevo.',
  },
  'update.blocked.generic': {
    fr: 'Orvane n’a pas pu se remplacer. Vérifie qu’il est installé dans le dossier Applications.',
    en: 'Orvane could not replace itself. Check that it is installed in the Applications folder.',
    es: 'Orvane no pudo reemplazarse. Comprueba que está instalado en la carpeta Aplicaciones.',
  },
  'update.blocked.stillRunning': {
    fr: 'Le redémarrage n’a pas eu lieu. La nouvelle version s’installera quand tu quitteras Orvane.',
    en: 'The restart did not happen. The new version will be installed when you quit Orvane.',
    es: 'El reinicio no se produjo. La nueva versión se instalará cuando cierres Orvane.',
  },
  'update.blocked.unknown': {
    fr: 'Orvane n’a pas pu se remplacer. Le journal de diagnostic dit pourquoi.',
    en: 'Orvane could not replace itself. The diagnostic log says why.',
    es: 'Orvane no pudo reemplazarse. El registro de diagnóstico dice por qué.',
  },
  'update.formerVersion': {
    fr: 'Orvane est revenu à la version précédente',
    en: 'Orvane has gone back to its former version',
    es: 'Orvane ha vuelto a la versión anterior',
  },
  'update.blocked.neverStarted': {
    fr: 'La nouvelle version n’a pas réussi à démarrer. Orvane attendra la suivante.',
    en: 'The new version did not manage to start. Orvane will wait for the next one.',
    es: 'La nueva versión no consiguió iniciarse. Orvane esperará a la siguiente.',
  },
  'update.fault.offline': {
    fr: 'hors ligne au lancement',
    en: 'offline at launch',
    es: 'sin conexión al iniciar',
  },
  'update.fault.notSigned': {
    fr: 'la nouvelle version n’est pas signée par l’éditeur d’Orvane, rien n’a été installé',
    en: 'the new version is not signed by the maker of Orvane, nothing was installed',
    es: 'la nueva versión no está firmada por el editor de Orvane, no se instaló nada',
  },
  'update.fault.notAnnounced': {
    fr: 'la nouvelle version n’est pas celle qui était annoncée',
    en: 'the new version is not the one that was announced',
    es: 'la nueva versión no es la anunciada',
  },
  'update.fault.notNewer': {
    fr: 'la version proposée n’est pas plus récente',
    en: 'the offered version is not newer',
    es: 'la versión propuesta no es más reciente',
  },
  'update.fault.damaged': {
    fr: 'le téléchargement est endommagé, il recommencera plus tard',
    en: 'the download is damaged, it starts again later',
    es: 'la descarga está dañada, volverá a empezar más tarde',
  },
  'update.fault.incomplete': {
    fr: 'le téléchargement s’est interrompu, il continuera bientôt',
    en: 'the download broke off, it goes on soon',
    es: 'la descarga se interrumpió, continuará pronto',
  },
  'update.fault.unreachable': {
    fr: 'le serveur des mises à jour ne répond pas',
    en: 'the update server does not answer',
    es: 'el servidor de actualizaciones no responde',
  },
  'update.fault.readOnly': {
    fr: 'le dossier d’Orvane est protégé en écriture',
    en: 'the folder of Orvane cannot be written',
    es: 'la carpeta de Orvane está protegida contra escritura',
  },
  'update.fault.noRoom': {
    fr: 'il n’y a pas assez de place libre sur le disque d’Orvane',
    en: 'there is not enough free space on the disk of Orvane',
    es: 'no hay suficiente espacio libre en el disco de Orvane',
  },
  'update.fault.neverStarted': {
    fr: 'la nouvelle version n’a pas réussi à démarrer ici, Orvane attend la suivante',
    en: 'the new version did not manage to start here, Orvane waits for the next one',
    es: 'la nueva versión no consiguió iniciarse aquí, Orvane espera a la siguiente',
  },
} as const satisfies Texts;
