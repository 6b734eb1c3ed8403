import { listParams } from '../notation.ts'

/** Categories, yellow notes and attachments of base data. */
export const categories = {
  categoryAssignment: {
    type: 'KategorieZuordnung',
    fields: {
      categoryId: 'kategorieCode',
      categoryKindId: 'kategorieKlasseCode',
      categoryKindName: 'kategorieKlasseName',
      categoryName: 'kategorieName',
      assignmentUserId: 'zuordnungBenutzerCode',
      assignmentDate: 'zuordnungDatum',
      assignmentNote: 'zuordnungNotiz',
      id: 'markCode',
    },
  },
  category: {
    type: 'Verteiler',
    fields: {
      isArticleDistributor: 'artikelverteiler',
      isContractDistributor: 'auftragsverteiler',
      userId: 'benutzerCode',
      id: 'code',
      isFirmCategory: 'firmenverteiler',
      groupId: 'grCode',
      insertTime: 'insertTime',
      categoryClass: ['kategorieKlasse', 'categoryClass'],
      lookupId: 'lookupCode',
      name: 'name',
      isPersonCategory: 'personenverteiler',
      positionId: 'position',
      isStandardCustomer: 'standardKunde',
      isStandardSupplier: 'standardLieferant',
      updateTime: 'updateTime',
      distributorClassId: 'verteilerKlassenCode',
      distributorNumber: 'verteilerNummer',
      hide: 'hide',
    },
  },
  categoryClass: {
    type: 'VerteilerKlasse',
    query: 'getKategorieKlassen',
    paged: true,
    params: listParams,
    fields: {
      isArticleDistributor: 'artikelverteiler',
      id: 'code',
      isFirmCategory: 'firmenverteiler',
      hide: 'hide',
      insertTime: 'insertTime',
      isCustomerCategory: 'kundenverteiler',
      isSupplierCategory: 'lieferantenverteiler',
      maximum: 'maximum',
      name: 'name',
      isPersonCategory: 'personenverteiler',
      mandatoryCustomers: 'pflichtKunden',
      mandatorySuppliers: 'pflichtLieferanten',
      sortOrder: 'sortierung',
      updateTime: 'updateTime',
      categoryList: ['verteiler', 'category'],
    },
  },
  baseDataAttachment: {
    type: 'StammdatenAnhang',
    fields: {
      id: 'code',
      index: 'index',
      objMemberCode: 'objMemberCode',
      type: 'type',
      fileInfos: ['fileInfos', 'fileEntity'],
    },
  },
  postIt: {
    type: 'PostIt',
    fields: {
      id: 'code',
      date: 'datum',
      objType: 'objType',
      objId: 'objCode',
      formName: 'formName',
      body: 'body',
      userId: 'userCode',
      user: ['user', 'user'],
    },
  },
  inputCategoryMarkRelation: {
    type: 'InputCategoryMarkRelation',
    fields: {
      add: 'add',
      modify: 'modify',
      remove: 'remove',
    },
  },
  inputCategoryMarkRelationAdd: {
    type: 'InputCategoryMarkRelationAdd',
    fields: {
      categoryCode: 'categoryCode',
      note: 'note',
    },
  },
  inputCategoryMarkRelationModify: {
    type: 'InputCategoryMarkRelationModify',
    fields: {
      code: 'code',
      note: 'note',
      categoryCode: 'categoryCode',
    },
  },
  inputStammdatenAttachementsRelation: {
    type: 'InputStammdatenAttachementsRelation',
    fields: {
      remove: 'remove',
      add: 'add',
      modify: 'modify',
    },
  },
  inputAttachementAdd: {
    type: 'InputAttachementAdd',
    fields: {
      tempFileId: 'tempFileId',
      name: 'name',
    },
  },
  inputStammdatenAttachementModify: {
    type: 'InputStammdatenAttachementModify',
    fields: {
      code: 'code',
      name: 'name',
    },
  },
  inputStammdatenPostIt: {
    type: 'InputStammdatenPostIt',
    fields: {
      set: 'set',
      delete: 'delete',
    },
  },
  inputStammdatenPostItDetails: {
    type: 'InputStammdatenPostItDetails',
    fields: {
      body: 'body',
    },
  },
} as const
