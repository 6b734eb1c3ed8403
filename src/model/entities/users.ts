import { listParams } from '../notation.ts'

/** Users, departments and the second factor. */
export const users = {
  department: {
    type: 'Abteilung',
    query: 'getAbteilungen',
    params: { kundenCode: '[Int]', lieferantenCode: '[Int]' },
    fields: {
      id: 'code',
      insertTime: 'insertTime',
      customerId: 'kundenCode',
      supplierId: 'lieferantenCode',
      name: 'name',
      updateTime: 'updateTime',
    },
  },
  user: {
    type: 'Benutzer',
    query: 'getBenutzer',
    paged: true,
    params: { ...listParams, filterUserRights: '[UserRightsFilter]' },
    upsert: 'updateBenutzer',
    upsertParams: { input: 'InputBenutzer!', relations: 'InputBenutzerRelation' },
    fields: {
      departmentName: 'abteilung',
      loginName: 'anmeldeName',
      displayName: 'anzeigename',
      hasLeft: 'ausgeschieden',
      userKind: 'benutzerArt',
      letterSalutation: 'briefAnrede',
      id: 'code',
      eMail: 'eMail',
      faxNumber: 'fax',
      role: 'funktion',
      groupId: 'gruppenCode',
      groupName: 'gruppenName',
      instanceId: 'instanzCode',
      costCenterId: 'kostenstelle',
      isMaster: 'master',
      mobileNumber: 'mobil',
      lastName: 'nachname',
      phoneNumber: 'telefon',
      title: 'titel',
      vacationApproverId: 'urlaubsgenehmigerCode',
      supervisorId: 'vorgesetzterCode',
      firstName: 'vorname',
      shortName: 'zeichen',
      vactationEntitlement: ['urlaubsanspruch', 'vacationEntitlement'],
      accountRole: ['role', 'userRole'],
      supervisor: ['vorgesetzter', 'user'],
      vacationApprover: ['urlaubsgenehmiger', 'user'],
      vacation: ['urlaub', 'vacation'],
      vacationInfo: 'vacationInfo',
      entityAccessRights: ['entityAccessRights', 'entityAccessRights'],
      avatarUrl: 'avatarUrl',
      projectAccessRightsLimited: 'projectAccessRightsLimited',
      geburtsdatum: 'geburtsdatum',
      kommtGehtMinimaleStartZeit: 'kommtGehtMinimaleStartZeit',
      projectAccessGroups: ['projectAccessGroups', 'projectAccessGroup'],
      mfaMode: 'mfaMode',
      supplierId: 'lieferantenCode',
    },
  },
  appearance: {
    type: 'Appearance',
    query: 'getAppearance',
    params: { syncDate: 'DateTime', filterPrefix: 'String' },
    upsert: 'modifyAppearance',
    upsertParams: { input: 'AppearanceSettingsInput!' },
    fields: {
      backgroundImagesGeneral: ['backgroundImagesGeneral', 'appearanceBackgroundImage'],
      backgroundImagesTenant: ['backgroundImagesTenant', 'appearanceBackgroundImage'],
      backgroundImagesUser: ['backgroundImagesUser', 'appearanceBackgroundImage'],
      configuration: ['configuration', 'userApperanceConfiguration'],
    },
  },
  appearanceBackgroundImage: {
    type: 'AppearanceBackgroundImage',
    fields: {
      id: 'id',
      url: 'url',
      urlThumbnail: 'urlThumbnail',
      filename: 'filename',
    },
  },
  userApperanceConfiguration: {
    type: 'UserApperanceConfiguration',
    fields: {
      selectedBackgroundImage: 'selectedBackgroundImage',
    },
  },
  vaultSettingItem: {
    type: 'VaultSettingItem',
    upsert: 'setSetting',
    upsertParams: { input: 'InputSetting!' },
    fields: {
      name: 'name',
      user: 'user',
      value: 'value',
    },
  },
  userRole: {
    type: 'BenutzerRolle',
    query: 'getUserRoles',
    fields: {
      id: 'code',
      name: 'name',
      defaultUserRole: 'defaultUserRole',
    },
  },
  validationMessage: {
    type: 'ValidationMessage',
    fields: {
      property: 'property',
      data: 'data',
      apiValidationErrorType: 'apiValidationErrorType',
      validationDataType: 'validationDataType',
    },
  },
  userCollection: {
    type: 'UserCollection',
    query: 'getUserCollections',
    paged: true,
    params: listParams,
    upsert: 'upsertUserCollection',
    upsertParams: { input: 'InputUserCollection!', relations: 'InputUserCollectionRelation', drySave: 'Boolean' },
    fields: {
      id: 'id',
      name: 'name',
      updateTime: 'updateTime',
      insertTime: 'insertTime',
      members: ['members', 'user'],
    },
  },
  entityAccessRights: {
    type: 'EntityAccessRights',
    fields: {
      key: 'key',
      values: ['values', 'entityAccessRightsState'],
      userOwnagePropertyName: 'userOwnagePropertyName',
    },
  },
  entityAccessRightsState: {
    type: 'EntityAccessRightsState',
    fields: {
      action: 'action',
      assigned: 'assigned',
      denyReason: 'denyReason',
    },
  },
  userRightDefinition: {
    type: 'UserrightDefinition',
    query: 'getUserrightDefinitions',
    fields: {
      key: 'key',
      value: 'value',
    },
  },
  validateSetMfaModeResponse: {
    type: 'ValidateSetMfaModeResponse',
    upsert: 'validateUserMfaMode',
    upsertParams: { input: 'InputValidateSetMfaMode!' },
    fields: {
      ok: 'ok',
      errorMessage: 'errorMessage',
      errorCode: 'errorCode',
    },
  },
  appearanceSettingsInput: {
    type: 'AppearanceSettingsInput',
    fields: {
      remove: 'remove',
      add: 'add',
    },
  },
  appearanceSettingsInputAddBackgroundImage: {
    type: 'AppearanceSettingsInputAddBackgroundImage',
    fields: {
      name: 'name',
      fromTempFile: 'fromTempFile',
      bgImageType: 'bgImageType',
      objectCode: 'objectCode',
    },
  },
  userApperanceConfigurationInput: {
    type: 'UserApperanceConfigurationInput',
    fields: {
      selectedBackgroundImage: 'selectedBackgroundImage',
      disableBackgroundImage: 'disableBackgroundImage',
    },
  },
  userRightsFilter: {
    type: 'UserRightsFilter',
    fields: {
      state: 'state',
      userRight: 'userRight',
    },
  },
  inputUserCollection: {
    type: 'InputUserCollection',
    fields: {
      id: 'id',
      name: 'name',
      updateTime: 'updateTime',
      insertTime: 'insertTime',
      customFields: 'customFields',
    },
  },
  inputUserCollectionRelation: {
    type: 'InputUserCollectionRelation',
    fields: {
      users: 'users',
    },
  },
  inputUserRelation: {
    type: 'InputUserRelation',
    fields: {
      add: 'add',
      remove: 'remove',
    },
  },
  inputBenutzer: {
    type: 'InputBenutzer',
    fields: {
      code: 'code',
      projectAccessRightsLimited: 'projectAccessRightsLimited',
    },
  },
  inputSetMfaMode: {
    type: 'InputSetMfaMode',
    fields: {
      userCode: 'userCode',
      mfaMode: 'mfaMode',
    },
  },
  inputValidateSetMfaMode: {
    type: 'InputValidateSetMfaMode',
    fields: {
      userCode: 'userCode',
      mfaMode: 'mfaMode',
      mfaCode: 'mfaCode',
    },
  },
  inputBenutzerRelation: {
    type: 'InputBenutzerRelation',
    fields: {
      userImageFromTempFile: 'userImageFromTempFile',
    },
  },
} as const
