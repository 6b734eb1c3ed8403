import type { EntityNotation } from '../notation.ts'

/** The fields of the server's input types. */
const inputTypes = {
  InputNotiz: `
    ansprpCode artikelCode bCode bErstellt benutzerCode code datum erinnernDate insertTime kNBerichtCode
    modificationDate notizText objGrCode parentCode projektCode projektePlanungCode sDObjMemberCode sDObjType sN
    status titel updateTime altdaten customFields`,
  InputNotizRelation: 'attachements topic',
  InputAufgabe: `
    ansprpCode artikelCode autoWeiterleiten bCode benutzerCode bErstellt bZObjMemberCode bZObjType checklisteCode
    checklistePositionenCode code datum enddatum erinnernDate erledigt erledigtNotiz gespraechspunkteCode
    kNBerichtCode loeschvormerkung modificationDate notiz objGrCode outlook_EntryID parentCode prioritaet projektCode
    projektePlanungCode sDObjMemberCode sDObjType sN status stunden ticketCode ticketID titel wartungslauf
    weiterleitenAnBCode weiterleitenDatum weiterleitenGrCode weiterleitenStatusCode zeitbedarf updateTime insertTime
    customFields gelesen`,
  InputCheckliste: `
    ansprechpartnerCode benutzerCode code datum insertTime lastModificationDate mustervorlage notiz projektCode
    projektePlanungCode sdObjMemberCode sdObjType titel updateTime createdByUserCode customFields themen`,
  InputChecklistePosition: `
    art benutzerCodeErledigt benutzerCodeGeplant bisWann checked checklisteCode code datumErledigt farbe kategorie1
    kategorie2 lieferantenCode name notiz nummer personGeplant positionsNummer prioritaet projektePlanungCode
    vorlageProjektDatumBezug customFields`,
  InputAufgabeAnhang: 'code filename notiz',
  InputNotizAnhang: 'code filename notiz',
  InputBesuchsbericht: `
    code ansprechpartnerCode benutzerCode sdObjType sdObjMemberCode creationDate thema ort uhrzeitVon uhrzeitBis
    objGrCode projektCode art kNType klassifizierungCode notiz templateName datei updateTime insertTime customFields
    createdByUserCode`,
  InputAufgabeRelation: 'attachements topic',
  InputTicketRelation: 'attachements checklistMarks',
  InputTicketAttachementsRelation: 'remove add modify',
  InputTicketChecklisteMarkRelation: 'check uncheck',
  InputTicketAttachementModify: 'iD name',
  InputTextbaustein: `
    code name grCode text rtfText letzteAenderung erpStandardTextBausteinType updateTime insertTime customFields`,
  InputTicketFilter: 'id name userCode global filter updateTime insertTime customFields',
  InputVerkaufschance: `
    ansprechpCode art bCode bCode2 beschreibung bZObjMemberCode bZObjType code datumEntscheidung datumErstellt
    datumNaechsteBewertung eingefroren erstellerBenutzerCode erwarteteKosten grCode info kostenStCode mitbewerber
    naechsterKontakt name notiz projektCode projektePlanungCode sDObjMemberCode status statusCode tendenz
    wahrscheinlichkeitProzent waehrungCode wert wertAuftrag zuordnungsart customFields ratingStatusId`,
  InputVerkaufschanceRelation: 'ratings attachements',
  InputSalesOpportunityRatingRelation: 'set delete',
  InputSalesOpportunityRatingSet: 'code ratingDate userCode ratingPercent comment value status',
  InputSalesOpportunityRatingTemplate: `
    id name ratingValue createdByUserCode updateTime insertTime customFields comment`,
  InputSalesOpportunityRatingStatus: 'id name ratingValue updateTime insertTime customFields comment',
  InputSalesOpportunityAttachementRelation: 'remove add modify',
  InputSalesOpportunityAttachementModify: 'id name',
  InputReisekostenabrechnungBeleg: `
    abrechnungBZObjMemberCode abrechnungKundeErfolgt abrechnungKundeGeplant anzahl ausgabe belegart
    belegartFahrtkosten belegnummer benutzercode betragBrutto1 betragBrutto2 bezeichnung code datum einnahme
    enumBelegart enumBelegartFahrtkosten enumZahlungsart ePreis kategorie1 kategorie2 kostenst kurs lohnkonto1
    lohnkonto2 mwst mwst1 mwst2 notiz projektCode reisekostenabrechnungcode sachkonto sachkonto1 sachkonto2
    steuerschluessel1 steuerschluessel2 waehrungscode zahlungsart customFields betragBrutto3 mwst3 belegartCode
    belegartFahrtkostenCode`,
  InputReisekostenabrechnungBelegRelation: 'attachements supplierCode',
  InputCrmAnhangAttachementsRelation: 'remove add modify',
  InputCrmAnhangAttachementAdd: 'tempFileId name',
  InputCrmAnhangAttachementModify: 'code name',
  InputTopicMarkRelation: 'set',
  InputTelefonat: `
    ansprechpartnerCode artikelCode beginTime benutzerCode code creationDate datum endTime erinnernDate
    erstellerBenutzerCode insertTime kontaktberichtCode kostenerfassungCode modificationDate notiz objGrCode
    parentCode projektCode projektePlanungCode sDObjMemberCode sDObjType seriennummer status titel updateTime
    createdByUserCode customFields`,
  InputTelefonatRelation: 'attachements topic',
  InputTelefonatAnhang: 'code filename notiz',
  InputTerminAnhang: 'code filename notiz',
  InputTerminRelation: 'teilnehmer topic attachements',
  InputTerminTeilnehmerRelation: 'remove add',
  InputTerminTeilnehmerAdd: 'benutzerCode sdObjType sdObjMemberCode ansprechpartnerCode',
  InputCategoryMarkRelation: 'add modify remove',
  InputCategoryMarkRelationAdd: 'categoryCode note',
  InputCategoryMarkRelationModify: 'code note categoryCode',
  InputStammdatenAttachementsRelation: 'remove add modify',
  InputAttachementAdd: 'tempFileId name',
  InputStammdatenAttachementModify: 'code name',
  InputStammdatenPostIt: 'set delete',
  InputStammdatenPostItDetails: 'body',
  InputAnsprechpartnerRelation: 'categoryMarks addressConnection',
  InputAdressVerknuepfung: `
    code sdObjMemberCodeA sdObjMemberCodeB sdObjTypeA sdObjTypeB ansprechpartnerCodeA ansprechpartnerCodeB
    verknuepfungCode erstellerCode creationDate updateTime insertTime customFields`,
  InputKundeRelation: 'categoryMarks bankAccounts attachements postIt defaultErpTexts',
  InputAddressConnectionRelation: 'add remove',
  InputAddressConnectionRelationAdd: 'connectionId businessPartnerId contactId businessPartnerType reverseConnectionId',
  InputEMail: `
    ansprechpartnerCode art bcc benutzerCode betreff body bodyHtml cc code datum erstellerBenutzerCode from
    insertTime lastModificationDate lookupCode mimeContent objGrCode personalisiert prioritaet projektCode
    sdObjMemberCode sdObjType ticketId to updateTime toMailContacts ccMailContacts bccMailContacts saveSendMailJobID
    customFields`,
  InputEMailRelation: 'attachements topic',
  InputEMailAnhangAttachementsRelation: 'add remove',
  InputEMailVorlage: `
    id name betreff body signaturId signaturMode vorlagenArt legacyTemplateCode updateTime insertTime groupId
    parentId languageCode customFields`,
  InputEMailSignatur: 'id name body customFields',
  InputEMailAnhangAttachementAdd: 'tempFileId eMailAttachementCode name',
  InputEMailVorlagenRelation: 'attachements',
  InputEMailVorlagenAnhangRelation: 'add remove',
  InputEMailVorlagenAnhangAdd: 'tempFileId eMailAttachementId name',
  InputEMailTemplateGroup: 'id name customFields',
  InputIncomingMailBlockedSender: 'id address userCode mailboxId customFields',
  BzObjectRelation: 'setSignatureFromTempFile',
  CopyPosition: 'positionCode',
  ErpObjectConversionRequest: `
    sourceBzObjectType sourceBzObjectCodes targetBzObjectType newTargetSdObjType newTargetSdObjMemberCode
    positionCodes options`,
  ErpObjectConversionRequestOptions: 'refreshHeadAndClosingText createHistoryPosition',
  InputNotificationKey: 'notificationType entityId',
  InputDokument: `
    ansprechpartnerCode art benutzerCode binaryData blobFileType code dateiPfad datum infofensterName insertTime
    lastModificationDate notiz objGr objGrCode projektCode sdObjMemberCode sdObjType themaCode updateTime
    createdByUserCode documentParentCode name notizHtml customFields themen`,
  InputBrief: `
    ansprechpartnerCode art benutzerCode blobFileType briefdatei code dateiPfad datum erstellerBenutzerCode gesperrt
    inhalt insertTime lastModificationDate lookupCode notiz objGrCode projektCode sdObjMemberCode sdObjType status1
    status2 status3 status4 status5 updateTime customFields themen`,
  InputDokumentRelation: 'topic fileContent fileContents',
  InputBriefRelation: 'topic templateFile fileContent',
  InputTemplateFileRelation: 'templateCode targetfileName',
  InputLetterDocumentFileRelation: 'templateCode tempFileId targetfileName subDirectory displayName bodyHtml',
  InputWordLetterTemplate: `
    code templateFilename body title serialLetter templateType groupCode folder documentSubClass settings
    customFields`,
  InputWordDocumentTemplate: `
    code templateFilename body title serialLetter templateType groupCode folder documentSubClass customFields
    settings`,
  InputCustomField: 'key value',
  InputLieferantRelation: 'categoryMarks bankAccounts attachements postIt defaultErpTexts',
  InputBankAccountRelation: 'addModify remove',
  InputbankAccountRelationAddModify: `
    code name mainBank iBAN bIC accountowner sEPACreditorID mandateRefNo mandateDate ledger sortCode
    bankAccountNumber`,
  GroupQuery: 'entityType groupKeyFields filter',
  GroupFieldDefinition: 'field alias aggregations sort dontAggregate',
  GroupQuerySortInfo: 'sortType sortOrder',
  DuplicateRequest: 'sourceEntityType sourceEntityCode sourceEntityId includeAttachements textSuffix',
  InputProjekt: `
    code projektArtCode projektLeiterInternCode bewertung dokumentverzeichnis anfangDatum endeDatum bisDatum vonDatum
    bCode etat sperrungEigenleistung grCode kostenStellenCode kundenApCode kundenCode projektleiterExtern
    letzteAenderung lieferantenApCode lieferantenCode name nebenadresse2Code nebenadresse2Type nebenadresseCode
    nebenadresseType notiz nummer parentProjektCode projektLink0 projektLink1 projektLink2 projektStatusCode
    sperrungFremdleistung verzeichnisTemplateTitelCode shopFormularDaten updateTime insertTime customFields`,
  InputProjektRelation: 'projectCategories postIt projectAccessGroups',
  InputProjectCategoryRelation: 'add remove',
  InputProjectAccessGroup: 'code name insertTime updateTime customFields',
  InputProjectAccessGroupRelation: 'users projects',
  InputProjectAccessGroupUserRelation: 'add remove',
  InputProjectAccessGroupProjectRelation: 'add remove setAll unsetAll',
  InputProjectAccessGroupGroupRelation: 'add remove',
  InputProjectDirectoryDefinition: 'id type localPathRoot remoteUrl customFields',
  CreateCrystalReportRequest: `
    reportCode objectCode bzObjType formularCollection exportFormat extendedRecordSelektionFormular options`,
  CrystalReportFormular: 'formular values',
  ReportOptionValue: 'optionId value',
  InputLayout: 'id layoutType name defaultLayout definition insertTime updateTime customFields',
  InputSetting: 'name personal value',
  StringKeyValue: 'key value',
  InputSavedListFilter: 'id name userCode global filter updateTime insertTime customFields objectType version',
  InputPromptResult: 'type result',
  InputUrlaub: `
    code benutzerCode datum menge notiz urlaubsArtCode datumAntrag datumGenehmigung benutzerCodeGenehmigung
    vacationDayPosition updateTime insertTime customFields vacationRequestId`,
  InputKrankheit: `
    code benutzerCode datum menge notiz urlaubsArt datumAntrag datumGenehmigung bCodeGenehmigung updateTime
    insertTime customFields krankheitsArtCode`,
  InputVacationRequest: 'vacationDays mailServiceId',
  InputKommtGehtZeitstempel: `
    code art benutzerCode checkInOut lastModificationBenutzerCode korrekturKontoCode lastModificationDate zeitstempel
    automaticZeitstempel notiz differenzMinuten benutzerMaxMinutenProTag benutzerPausenMinuten customFields`,
  AppearanceSettingsInput: 'remove add',
  AppearanceSettingsInputAddBackgroundImage: 'name fromTempFile bgImageType objectCode',
  UserApperanceConfigurationInput: 'selectedBackgroundImage disableBackgroundImage',
  UserRightsFilter: 'state userRight',
  InputUserCollection: 'id name updateTime insertTime customFields',
  InputUserCollectionRelation: 'users',
  InputUserRelation: 'add remove',
  InputBenutzer: 'code projectAccessRightsLimited',
  InputSetMfaMode: 'userCode mfaMode',
  InputValidateSetMfaMode: 'userCode mfaMode mfaCode',
  InputBenutzerRelation: 'userImageFromTempFile',
  InputAngebot: `
    code nummer hauptadresseApCode hauptadresseCompanyType hauptadresseCompanyCode hauptadresseText
    hauptadresseAnPostfach hauptAdresseAbteilungCode nebenadresse1AnPostfach nebenadresse2AnPostfach
    nebenadresse3AnPostfach benutzerCode benutzerCode2 datum eingefroren ihrZeichen unserZeichen kopftext schlusstext
    rtfKopftext rtfSchlusstext kostenstelle kurs kursDatum notiz projektCode status1 status2 status3 status4 status5
    waehrungCode feld1 feld2 feld3 feld4 feld5 feld6 feld7 leistungsort bruttowert mobileBearbeitung
    lieferterminAbgehend leistungsbeginn leistungsende createdByLoginId webShopOrderDefinitionData niederlassungsCode
    updateTime insertTime customFields createdByUserCode costCenterNumber nebenadresse1AbteilungCode
    nebenadresse2AbteilungCode nebenadresse3AbteilungCode nebenadresse1ApCode nebenadresse2ApCode nebenadresse3ApCode
    nebenadresse1CompanyCode nebenadresse2CompanyCode nebenadresse3CompanyCode nebenadresse1Text nebenadresse2Text
    nebenadresse3Text nebenadresse1CompanyType nebenadresse2CompanyType nebenadresse3CompanyType skonto skontofrist
    sprachCode zahlungsfrist zahlungCode wert preisgruppe lookupCode brutto automatischeNummerierung abgelehnt
    bezugsgroesse supportId teilrechnungslogikCode dispositionsBeginn dispositionsEnde reservierung notForeCast
    freigabe gueltigBis shopGenehmigt shopGenehmigtDurchLoginID shopGenehmigtDatum auftragsNummer bankverbindungCode
    projektVorgangCode auftragsbeginn bestelldatum lieferadresseGeaendert skonto2 skontoFrist2 lieferungsArtZiel
    lieferungsArtCode wartungsCode abgeschlossen auftragsDatum positionen`,
  InputPosition: `
    xmlImport vorgang einzelpreisBrutto gesamtpreisBrutto objekteParentCode autoEkProzent mengePaletten
    palettenFaktorMultiplikator mengeVe veFaktorMultiplikator mengeKarton kartonFaktorMultiplikator formatierungsArt
    uhrzeitBeginn uhrzeitEnde volumen anzahlungsrechnungCode listenpreis slMode slAnzahl produktionschargenCode
    langtext stattGPreis bzObjType bzObjMemberCode index nummer posCode aufmass artikelNummer anzahl fertigmeldung
    fertigmeldungDatum fertigmeldungDurchBCode fertigmeldungNotiz einheit einzelpreis gesamtpreis mwst rabatt ekPreis
    aufwand minutenpreis ekZuschlag positionsArt artikelCode internerText faktor sachkontoNummer kostenstelleNummer
    kostenstelle2Nummer rueckstand geliefert liefertermin tatsaechlicherLiefertermin provisionProzent provisionWerte
    provisionaerCode bestellmenge kurztext lagerortCode lagerort rabatt2 rabatt3 rabatt4 reserviert kostenkonto
    projektCode originalCode einzelgewicht gewicht herstellernummer breite laenge benutzerCode creationDate
    editBenutzerCode editDate sLArtCode sLType lieferantenCode eigeneArtikelnummer kalkulationslogikFaktor
    kalkulationslogik dispositionBegin dispositionEnde frei1 status lagerMobilFertig frei4 zeiterfassungCode
    bearbeiterBenutzerCode updateTime insertTime customFields code buchungsmenge demandOfTime accesories totalVolume
    extraChargePerCent`,
  InputAuftrag: `
    code nummer hauptadresseApCode hauptadresseCompanyType hauptadresseCompanyCode hauptadresseText
    hauptadresseAnPostfach hauptAdresseAbteilungCode nebenadresse1AnPostfach nebenadresse2AnPostfach
    nebenadresse3AnPostfach benutzerCode benutzerCode2 datum eingefroren ihrZeichen unserZeichen kopftext schlusstext
    rtfKopftext rtfSchlusstext kostenstelle kurs kursDatum notiz projektCode status1 status2 status3 status4 status5
    waehrungCode feld1 feld2 feld3 feld4 feld5 feld6 feld7 leistungsort bruttowert mobileBearbeitung
    lieferterminAbgehend leistungsbeginn leistungsende createdByLoginId webShopOrderDefinitionData niederlassungsCode
    updateTime insertTime customFields createdByUserCode costCenterNumber nebenadresse1AbteilungCode
    nebenadresse2AbteilungCode nebenadresse3AbteilungCode nebenadresse1ApCode nebenadresse2ApCode nebenadresse3ApCode
    nebenadresse1CompanyCode nebenadresse2CompanyCode nebenadresse3CompanyCode nebenadresse1Text nebenadresse2Text
    nebenadresse3Text nebenadresse1CompanyType nebenadresse2CompanyType nebenadresse3CompanyType skonto skontofrist
    sprachCode zahlungsfrist zahlungCode wert preisgruppe lookupCode brutto automatischeNummerierung konsignation
    konsignationLagerortCode teilrechnungslogikCode ticketId dispositionsbeginn dispositionsende tourCode
    bezugsgroesse shopGenehmigt shopGenehmigtDurchLoginID shopGenehmigtDatum auftragsNummer bankverbindungCode
    projektVorgangCode auftragsbeginn bestelldatum lieferadresseGeaendert skonto2 skontoFrist2 lieferungsArtZiel
    lieferungsArtCode wartungsCode abgeschlossen auftragsDatum`,
  InputRechnung: `
    code nummer hauptadresseApCode hauptadresseCompanyType hauptadresseCompanyCode hauptadresseText
    hauptadresseAnPostfach hauptAdresseAbteilungCode nebenadresse1AnPostfach nebenadresse2AnPostfach
    nebenadresse3AnPostfach benutzerCode benutzerCode2 datum eingefroren ihrZeichen unserZeichen kopftext schlusstext
    rtfKopftext rtfSchlusstext kostenstelle kurs kursDatum notiz projektCode status1 status2 status3 status4 status5
    waehrungCode feld1 feld2 feld3 feld4 feld5 feld6 feld7 leistungsort bruttowert mobileBearbeitung
    lieferterminAbgehend leistungsbeginn leistungsende createdByLoginId webShopOrderDefinitionData niederlassungsCode
    updateTime insertTime customFields createdByUserCode costCenterNumber nebenadresse1AbteilungCode
    nebenadresse2AbteilungCode nebenadresse3AbteilungCode nebenadresse1ApCode nebenadresse2ApCode nebenadresse3ApCode
    nebenadresse1CompanyCode nebenadresse2CompanyCode nebenadresse3CompanyCode nebenadresse1Text nebenadresse2Text
    nebenadresse3Text nebenadresse1CompanyType nebenadresse2CompanyType nebenadresse3CompanyType skonto skontofrist
    sprachCode zahlungsfrist zahlungCode wert preisgruppe lookupCode brutto automatischeNummerierung anzahlung ra
    schlussrechnungCode skontobis skontobis2 steuerschluessel zahlbarbis originalRechnungCode tourCode art
    buchungsDatum kasseZahlungsArt kasseBetragGegeben kasseBetragZurueck kasseId creationDate tseTransactionSignature
    tseTransactionNumber tseSerialNumber tseSignatureCount tseStart tseEnd mietdauer mietfaktor auftragsNummer
    bankverbindungCode projektVorgangCode auftragsbeginn bestelldatum lieferadresseGeaendert skonto2 skontoFrist2
    lieferungsArtZiel lieferungsArtCode wartungsCode auftragsDatum`,
  InputLieferschein: `
    code nummer hauptadresseApCode hauptadresseCompanyType hauptadresseCompanyCode hauptadresseText
    hauptadresseAnPostfach hauptAdresseAbteilungCode nebenadresse1AnPostfach nebenadresse2AnPostfach
    nebenadresse3AnPostfach benutzerCode benutzerCode2 datum eingefroren ihrZeichen unserZeichen kopftext schlusstext
    rtfKopftext rtfSchlusstext kostenstelle kurs kursDatum notiz projektCode status1 status2 status3 status4 status5
    waehrungCode feld1 feld2 feld3 feld4 feld5 feld6 feld7 leistungsort bruttowert mobileBearbeitung
    lieferterminAbgehend leistungsbeginn leistungsende createdByLoginId webShopOrderDefinitionData niederlassungsCode
    updateTime insertTime customFields createdByUserCode costCenterNumber nebenadresse1AbteilungCode
    nebenadresse2AbteilungCode nebenadresse3AbteilungCode nebenadresse1ApCode nebenadresse2ApCode nebenadresse3ApCode
    nebenadresse1CompanyCode nebenadresse2CompanyCode nebenadresse3CompanyCode nebenadresse1Text nebenadresse2Text
    nebenadresse3Text nebenadresse1CompanyType nebenadresse2CompanyType nebenadresse3CompanyType skonto skontofrist
    sprachCode zahlungsfrist zahlungCode wert preisgruppe lookupCode brutto automatischeNummerierung
    briefFormulareCode rechnungCode konsignation wordParentCode tourCode konsignationLagerortCode
    umbuchungsLagerortCode art mietdauer mietfaktor auftragsNummer bankverbindungCode projektVorgangCode
    auftragsbeginn bestelldatum lieferadresseGeaendert skonto2 skontoFrist2 lieferungsArtZiel lieferungsArtCode
    wartungsCode abgeschlossen auftragsDatum`,
  InputBedarfsanforderung: `
    code nummer hauptadresseApCode hauptadresseCompanyType hauptadresseCompanyCode hauptadresseText
    hauptadresseAnPostfach hauptAdresseAbteilungCode nebenadresse1AnPostfach nebenadresse2AnPostfach
    nebenadresse3AnPostfach benutzerCode benutzerCode2 datum eingefroren ihrZeichen unserZeichen kopftext schlusstext
    rtfKopftext rtfSchlusstext kostenstelle kurs kursDatum notiz projektCode status1 status2 status3 status4 status5
    waehrungCode feld1 feld2 feld3 feld4 feld5 feld6 feld7 leistungsort bruttowert mobileBearbeitung
    lieferterminAbgehend leistungsbeginn leistungsende createdByLoginId webShopOrderDefinitionData niederlassungsCode
    updateTime insertTime customFields createdByUserCode costCenterNumber nebenadresse1AbteilungCode
    nebenadresse2AbteilungCode nebenadresse3AbteilungCode nebenadresse1ApCode nebenadresse2ApCode nebenadresse3ApCode
    nebenadresse1CompanyCode nebenadresse2CompanyCode nebenadresse3CompanyCode nebenadresse1Text nebenadresse2Text
    nebenadresse3Text nebenadresse1CompanyType nebenadresse2CompanyType nebenadresse3CompanyType skonto skontofrist
    sprachCode zahlungsfrist zahlungCode wert preisgruppe lookupCode brutto automatischeNummerierung genehmigt intern
    bezugsgroesse shopGenehmigt shopGenehmigtDurchLoginID shopGenehmigtDatum mietdauer mietfaktor auftragsNummer
    projektVorgangCode auftragsbeginn bestelldatum lieferadresseGeaendert abgeschlossen auftragsDatum
    modifySupplierDemandAssign`,
  InputBestellung: `
    code nummer hauptadresseApCode hauptadresseCompanyType hauptadresseCompanyCode hauptadresseText
    hauptadresseAnPostfach hauptAdresseAbteilungCode nebenadresse1AnPostfach nebenadresse2AnPostfach
    nebenadresse3AnPostfach benutzerCode benutzerCode2 datum eingefroren ihrZeichen unserZeichen kopftext schlusstext
    rtfKopftext rtfSchlusstext kostenstelle kurs kursDatum notiz projektCode status1 status2 status3 status4 status5
    waehrungCode feld1 feld2 feld3 feld4 feld5 feld6 feld7 leistungsort bruttowert mobileBearbeitung
    lieferterminAbgehend leistungsbeginn leistungsende createdByLoginId webShopOrderDefinitionData niederlassungsCode
    updateTime insertTime customFields createdByUserCode costCenterNumber nebenadresse1AbteilungCode
    nebenadresse2AbteilungCode nebenadresse3AbteilungCode nebenadresse1ApCode nebenadresse2ApCode nebenadresse3ApCode
    nebenadresse1CompanyCode nebenadresse2CompanyCode nebenadresse3CompanyCode nebenadresse1Text nebenadresse2Text
    nebenadresse3Text nebenadresse1CompanyType nebenadresse2CompanyType nebenadresse3CompanyType skonto skontofrist
    sprachCode zahlungsfrist zahlungCode wert preisgruppe lookupCode brutto automatischeNummerierung abrechenbar
    bestaetigt lieferterminTatsaechlich dispositionsbeginn dispositionsende shopGenehmigt shopGenehmigtDurchLoginID
    shopGenehmigtDatum mietdauer mietfaktor auftragsNummer bankverbindungCode projektVorgangCode auftragsbeginn
    bestelldatum lieferadresseGeaendert skonto2 skontoFrist2 lieferungsArtZiel lieferungsArtCode wartungsCode
    abgeschlossen auftragsDatum`,
  InputEingangslieferschein: `
    code nummer hauptadresseApCode hauptadresseCompanyType hauptadresseCompanyCode hauptadresseText
    hauptadresseAnPostfach hauptAdresseAbteilungCode nebenadresse1AnPostfach nebenadresse2AnPostfach
    nebenadresse3AnPostfach benutzerCode benutzerCode2 datum eingefroren ihrZeichen unserZeichen kopftext schlusstext
    rtfKopftext rtfSchlusstext kostenstelle kurs kursDatum notiz projektCode status1 status2 status3 status4 status5
    waehrungCode feld1 feld2 feld3 feld4 feld5 feld6 feld7 leistungsort bruttowert mobileBearbeitung
    lieferterminAbgehend leistungsbeginn leistungsende createdByLoginId webShopOrderDefinitionData niederlassungsCode
    updateTime insertTime customFields createdByUserCode costCenterNumber reCode eingangslieferscheinArt
    lieferscheinNummer lieferDatum mietdauer mietfaktor projektVorgangCode wartungsCode abgeschlossen`,
  InputEingangsrechnung: `
    bankkontoCode bankverbindungCode belegart benutzerCode bezahltSumme buchungsDatum code creationDate datev datum
    dMSDokumentenID dTANr editBenutzerCode editDate eingangsDatum eingangslieferscheinCode faelligDatum frei1
    freigabeBCode freigabeDatum freigabeNotiz genehmigungDurchBCode kostenstelle kurs lieferdatum lieferdatumGeplant
    mahnstuffe notiz objGrCode positionstext projektCode rBetrag rBetragErstellt rBetragFremd referenz
    reisekostenabrechnung rESachkGesamt rMwst rMwstErstellt rNettoErstellt rNummer rNummerbeiLieferant
    sDObjMemberCode skonto skonto2 skonto2Datum skonto2Tg skontoDatum skontoProzent skontoTg sperrungBcode statusCode
    stornSumme summe templatename tmpSkonto ursprungBezSumme ursprungMwst ursprungRBetrag verrechnetCode waehrungCode
    wiederkehrend zahlungsCode insertTime updateTime customFields paymentTermDays createdByUserCode`,
  InputErpAnhangAttachementsRelation: 'remove add modify',
  InputErpAnhangAttachementModify: 'code name',
  InputEingangsrechnungRelation: 'attachements assignedOrders assignedDeliveryNotes',
  InputCompanyDefaultErpText: 'remove addModify',
  InputDefaultErpTextAddModify: 'text textType',
  InputModifySupplierDemandAssign: 'add remove',
  InputModifyAddSupplierDemandAssign: 'supplierCode contactCode',
  InputRa: `
    code datum rechnungNummer sdObjMemberCode faelligDatum betrag mwstBetrag rMwstNeu bezehaltBetrag stornSumme
    mahnstufe notiz skonto kostenstelle frist listFlag dtaNummer rechnungCode benutzerCode raSachkGesamt
    raKostenstGesamt datev kurs waehrungCode waehrungDatum provision buchungsDatum summe lastschriftOk zahlungCode
    bankkontoCode buchhaltungssperre dmsId customFields`,
  InputRaRelation: 'payments',
  InputRaPaymentRelation: 'add delete modify',
  InputRaZahlung: `
    code benutzerCode buchungsDatum datev datum konto notiz sachkontoCode sachkonto summe raCode customFields`,
  InputReRelation: 'payments',
  InputRePaymentRelation: 'add delete modify',
  InputTicket: `
    iD abschlussdatum abschlussdatum2 ansprechpartnerCode benutzerCode bZObjMemberCode bZObjType problembeschreibung
    creationDate creationDateUTC eskalationsStufeCode lastModificationDate positionCode positionCodeWartung
    prioritaet projektCode sDObjMemberCode sDObjType loesungsText status1 status2 kategorie1Code bearbeiter1Code
    bearbeiter2Code kategorie2Code ticketArtCode nummer titel type wartungsobjektCode contactPerson companyName
    wiedervorlage updateTime insertTime customFields ertrag sprintId`,
  InputTermin: `
    ansprechpartnerCode anzahlTageProjektplanung artikelCode benutzerCode besuchsberichtCode bzObjMemberCode
    bzObjType code creationDate datumBis datumVon echterTermin erinnern erinnerung ersteller exchangeConversationId
    exchangeId exchangeSerientermin farbenCode ganztags insertTime kostenerfassungCode modificationDate notiz
    objGrCode ort parentCode positionCode prioritaet privat projektCode projektPlanungArt projektPlanungCode
    projektPlanungDauer reisekostenabrechnungCode sdObjMemberCode sdObjType serientermin serienterminDefinitionCode
    ticketId titel updateTime urlaubCode icsUid exchangeMeeting exchangeTeilnehmer meetingUrl fromAbsolute toAbsolute
    lieferscheinCode lieferscheinPositionenCode customFields`,
  InputAnsprechpartner: `
    code abteilungCode abteilungInAdresseZeigen adressErweiterung anredeCode briefanrede eMail eMailPrivat entlassen
    faxPrivat funktion funktionInAdresseZeigen geburtsdatum geschaeftspartnerCode letzteAenderung mailanPrivat
    mailsperre mobilfunk mobilPrivat name namenserweiterung notiz notizRTF ort plz primaereAdresse serienbriefsperre
    skypename staat strasse telefax telefon telefon2 telefon3 telefonPrivat titelerweiterung vorname
    hauptansprechpartner updateTime insertTime sdObjType customFields`,
  InputKunde: `
    hauptansprechpartnerCode zahlungsCode firma1 adresserweiterung adresseWirdGepflegtBeiKundeCode anredeCode
    bankleitzahl bankverbindung bIC briefAnrede bruttorechnung code dB doublettenCheck_NichtMehrAnzeigen
    dTANichtZusammenfassen eMail eMail2 entfernung erloschen eRPFreigabepflichtDeaktivieren erstkontakt
    personErstkontakt firma2 firma3 funktion geburtsdatum geburtstagJahr geburtstagMonat geburtstagTag gesperrt
    grCode hausbankCode iBAN interNet intrastatNichtberuecksichtigen keineStaffelrabatte kKontaktCode kontoinhaber
    kontonummer konzernkennzeichen kreditlimit kundennr kuerzel lastModificationDate letzteAenderung
    lieferungsArtCode mahntoleranz mailSperre mark name namenserweiterung nebenadrAPCode1 nebenadrAPCode2
    nebenadrAPCode3 nebenAdrCode1 nebenAdrCode2 nebenAdrCode3 nebenAdrType1 nebenAdrType2 nebenAdrType3 notiz
    notizRTF nummer ort ortPostfach plz pLZPostfach postfach preisgruppe privatkunde provision rabattvorschlag
    rechnungsadresseEMail rechnungsform senderName serienbriefSperre skonto skonto2 skonto2Frist skontofrist
    sprachCode staat standardkonto steuer steuerschluesselCode strasse telefax telefon telefon2 titelerweiterung
    uSTIDNR vertreter2Code vertreterCode vertreterSDObjMemberCode vertreterSDObjType vorwahl waehrungCode
    zahlungsfrist mobilfunk updateTime insertTime customFields letzterkontakt personLetzterkontakt firmenAnrede
    createdByUserCode tourCode teilrechnungslogikCode rabatt2 rabatt3 rabatt4 outlookAdresse shopAnsichtGrId
    shopDefinitionId shopProjektGrCode eRechnungFormat shopLizenzen isLieferadresse mahnsperre`,
  InputLieferant: `
    hauptansprechpartnerCode zahlungsCode firma1 adresserweiterung adresseWirdGepflegtBeiKundeCode anredeCode
    bankleitzahl bankverbindung bIC briefAnrede bruttorechnung code dB doublettenCheck_NichtMehrAnzeigen
    dTANichtZusammenfassen eMail eMail2 entfernung erloschen eRPFreigabepflichtDeaktivieren erstkontakt
    personErstkontakt firma2 firma3 funktion geburtsdatum geburtstagJahr geburtstagMonat geburtstagTag gesperrt
    grCode hausbankCode iBAN interNet intrastatNichtberuecksichtigen keineStaffelrabatte kKontaktCode kontoinhaber
    kontonummer konzernkennzeichen kreditlimit kundennr kuerzel lastModificationDate letzteAenderung
    lieferungsArtCode mahntoleranz mailSperre mark name namenserweiterung nebenadrAPCode1 nebenadrAPCode2
    nebenadrAPCode3 nebenAdrCode1 nebenAdrCode2 nebenAdrCode3 nebenAdrType1 nebenAdrType2 nebenAdrType3 notiz
    notizRTF nummer ort ortPostfach plz pLZPostfach postfach preisgruppe privatkunde provision rabattvorschlag
    rechnungsadresseEMail rechnungsform senderName serienbriefSperre skonto skonto2 skonto2Frist skontofrist
    sprachCode staat standardkonto steuer steuerschluesselCode strasse telefax telefon telefon2 titelerweiterung
    uSTIDNR vertreter2Code vertreterCode vertreterSDObjMemberCode vertreterSDObjType vorwahl waehrungCode
    zahlungsfrist mobilfunk updateTime insertTime customFields letzterkontakt personLetzterkontakt firmenAnrede
    createdByUserCode`,
  InputZeiterfassung: `
    abrechenbar anteil anzahl bemerkung benutzerCode bZObjMemberCode bZObjMemberType code datum datumUhrzeitBis
    datumUhrzeitVon einheitCode eKPreis gesperrt kAnsprechpartnerCode kNCode kNType kosten kostenart lohnartCode
    lohnsatz lookupArtCode mAText mitarbeiterCode miteID pause planungCode positionCode projectCode rechnungCode
    rECode scanDatei sDObjMemberCode status taetigkeit taetigkeitCode ticketNumber uhrzeitBis uhrzeitVon
    wartungsobjektCode zeiteinheiten erfassungArt updateTime insertTime customFields`,
  InputKalkulation: `
    code nummer hauptadresseApCode hauptadresseCompanyType hauptadresseCompanyCode hauptadresseText
    hauptadresseAnPostfach hauptAdresseAbteilungCode nebenadresse1AnPostfach nebenadresse2AnPostfach
    nebenadresse3AnPostfach benutzerCode benutzerCode2 datum eingefroren ihrZeichen unserZeichen kopftext schlusstext
    rtfKopftext rtfSchlusstext kostenstelle kurs kursDatum notiz projektCode status1 status2 status3 status4 status5
    waehrungCode feld1 feld2 feld3 feld4 feld5 feld6 feld7 leistungsort bruttowert mobileBearbeitung
    lieferterminAbgehend leistungsbeginn leistungsende createdByLoginId webShopOrderDefinitionData niederlassungsCode
    updateTime insertTime customFields createdByUserCode costCenterNumber nebenadresse1AbteilungCode
    nebenadresse2AbteilungCode nebenadresse3AbteilungCode nebenadresse1ApCode nebenadresse2ApCode nebenadresse3ApCode
    nebenadresse1CompanyCode nebenadresse2CompanyCode nebenadresse3CompanyCode nebenadresse1Text nebenadresse2Text
    nebenadresse3Text nebenadresse1CompanyType nebenadresse2CompanyType nebenadresse3CompanyType skonto skontofrist
    sprachCode zahlungsfrist zahlungCode wert preisgruppe lookupCode brutto automatischeNummerierung
    dispositionsbeginn dispositionsende shopGenehmigt shopGenehmigtDurchLoginID shopGenehmigtDatum mietdauer
    mietfaktor wartungsCode abgeschlossen`,
  InputRESachkontenSplit: `
    anteilDM anteilProzent aufmass berichtigungsschluessel bestellCode datev gegenkonto kostengruppe kostenstCode
    kostenstNummer mwst mwstBetrag notiz projektCode rechnungCode rECode reisekostenabrechnungBelegCode sachkCode
    sachkNummer steuerschluessel umbuchung vorlauf updateTime insertTime customFields code kostengruppeCode
    sachkontoCode valueNet`,
}

/** Input fields for which the client uses another name. */
const renamed: Partial<Record<string, Record<string, string>>> = {
  InputTicket: { projectProcessId: 'projektVorgangCode', timeRequired: 'zeitbedarf' },
  InputTermin: { contractId: 'auftragCode' },
  InputAnsprechpartner: {
    birthdayDay: 'geburtstagTag',
    birthdayMonth: 'geburtstagMonat',
    birthdayYear: 'geburtstagJahr',
  },
  InputKunde: { taxGroupId: 'taxGroupCode' },
  InputLieferant: { taxGroupId: 'taxGroupCode' },
  InputZeiterfassung: { creatorId: 'erstellerCode' },
  InputKalkulation: { validUntilDate: 'gueltigBis', contractStartDate: 'auftragsbeginn' },
  InputRESachkontenSplit: {
    oderId: 'bestellungCode',
    costCenterId: 'kostenstelleCode',
    costCenter1Number: 'kostenstelleNummer',
    ledgerAccountNumber: 'sachkontoNummer',
  },
}

export type InputType = keyof typeof inputTypes

const fieldsOf = (type: string, names: string) => ({
  ...Object.fromEntries(
    names
      .trim()
      .split(/\s+/)
      .map((name) => [name, name]),
  ),
  ...renamed[type],
})

/** Keyed by the client's names, such as "inputNotiz". */
export const inputs: Record<string, EntityNotation> = Object.fromEntries(
  Object.entries(inputTypes).map(([type, names]) => [
    type[0]!.toLowerCase() + type.slice(1),
    { type, fields: fieldsOf(type, names) },
  ]),
)
